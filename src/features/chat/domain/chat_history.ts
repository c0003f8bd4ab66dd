import { chatPageSize } from '@/models/message_container.model';
import { type ChatMessageModel, unknownMessageId } from '../data/chat_message.model';

/**
 * Something that the server was asked for. Its answer can be very late, or be lost with the connection, and doesn't say
 * to which question it belongs: what it holds has to tell.
 */
interface Question {
  /** Asks for what is older than this message; for the newest ones without it. */
  before?: number;
  /** The newest message that was known: the newest ones reach at least as far. */
  newestId: number;
  /** When the server heard of it. What was written since is not in the answer. */
  messagesBefore: readonly ChatMessageModel[];
}

const idsOf = (messages: readonly ChatMessageModel[]) =>
  new Set(messages.map(({ idChatMessage }) => idChatMessage).filter((id) => id !== unknownMessageId));

const isText = ({ idChatMessage }: ChatMessageModel) => idChatMessage === unknownMessageId;

/** What is here of a chat: the newest messages, and as many before them as were asked for, without a hole. */
export class ChatHistory {
  /** From the oldest to the newest. */
  messages: readonly ChatMessageModel[] = [];
  /** There is nothing older on the server. */
  allMessagesLoaded = false;
  private questions: readonly Question[] = [];
  /** What has come while something before it may be missing; null while nothing is. */
  private loose: Set<ChatMessageModel> | null = new Set();

  constructor(private readonly isOutgoing: (message: ChatMessageModel) => boolean) {}

  get oldestId() {
    return this.messages.find((message) => !isText(message))?.idChatMessage;
  }

  /** What was asked for on another connection never comes, and something may have been missed in between. */
  onNewConnection() {
    this.questions = [];
    this.loose ??= new Set();
  }

  /** The server hears a question now. Answers before which message it is to look, for older ones. */
  ask(isOlder: boolean) {
    const { messages } = this;
    const before = isOlder ? this.oldestId : undefined;
    this.questions = [
      ...this.questions,
      { before, newestId: Math.max(...idsOf(messages)), messagesBefore: messages },
    ];
    return before;
  }

  /** Somebody has just written this. */
  add(message: ChatMessageModel) {
    if (idsOf(this.messages).has(message.idChatMessage)) return;
    this.messages = [...this.messages, message];
    this.loose?.add(message);
  }

  remove(message: ChatMessageModel) {
    this.messages = this.messages.filter((each) => each !== message);
  }

  /**
   * Puts in what the server has answered, however late. Null when nobody here has asked for it; otherwise whether these
   * are older messages, and which texts have never reached the server.
   */
  take(answer: readonly ChatMessageModel[]): { isOlder: boolean; lostTexts: readonly string[] } | null {
    const page = answer.toSorted((a, b) => a.time.getTime() - b.time.getTime());
    const newestId = Math.max(...idsOf(page));
    const newest = this.questions.find(({ before }) => before === undefined);
    const question =
      newest && newestId >= newest.newestId
        ? newest
        : this.questions.find(({ before }) => before !== undefined && newestId < before);
    if (!question) return null;
    this.questions = this.questions
      .filter((each) => each !== question)
      .map((each) => ({ ...each, newestId: Math.max(each.newestId, newestId) }));
    if (question === newest) return { isOlder: false, lostTexts: this.takeNewest(page, question) };
    this.takeOlder(page, question);
    return { isOlder: true, lostTexts: [] };
  }

  private takeOlder(page: readonly ChatMessageModel[], { before }: Question) {
    const ids = idsOf(page);
    const isNext = before === this.oldestId;
    // The newest messages may have come meanwhile, and what was here has gone.
    if (!isNext && !this.messages.some(({ idChatMessage }) => ids.has(idChatMessage))) return;
    if (isNext) this.allMessagesLoaded = page.length === 0;
    const start = this.startOf(ids);
    const later = this.messages.slice(start).filter(({ idChatMessage }) => !ids.has(idChatMessage));
    this.messages = [...this.messages.slice(0, start), ...page, ...later];
  }

  private takeNewest(page: readonly ChatMessageModel[], question: Question): readonly string[] {
    const { messages, loose } = this;
    const ids = idsOf(page);
    const newestId = Math.max(...ids);
    const { lostTexts, textsSince } = this.settleTexts(page, question);
    // Whoever reads what lies further back stays there, unless something is missing in between.
    const isJoined = messages.some((message) => ids.has(message.idChatMessage) && !loose?.has(message));
    const older = isJoined ? messages.slice(0, this.startOf(ids)) : [];
    const since = messages.filter((message) =>
      isText(message) ? textsSince.includes(message) : message.idChatMessage > newestId,
    );
    this.messages = [...older, ...page, ...since];
    this.allMessagesLoaded = page.length === 0 || (isJoined && this.allMessagesLoaded);
    this.loose = null;
    return lostTexts;
  }

  private startOf(ids: ReadonlySet<number>) {
    const oldestId = Math.min(...ids);
    return Math.max(
      0,
      this.messages.findIndex(({ idChatMessage }) => idChatMessage >= oldestId),
    );
  }

  /**
   * The server has all that it heard before it was asked for the newest messages. It may keep a text in another form:
   * one counts as lost only when there are fewer than were sent.
   */
  private settleTexts(page: readonly ChatMessageModel[], { messagesBefore: before }: Question) {
    const [known, here] = [idsOf(before), idsOf(this.messages)];
    const unknown = page.filter(({ idChatMessage }) => !known.has(idChatMessage));
    const own = unknown.filter((message) => this.isOutgoing(message));
    // A full page may not reach back to the first that were sent.
    const reach = page.length < chatPageSize ? before.length : page.length - (unknown.length - own.length);
    const sent = before
      .slice(Math.max(0, before.length - reach))
      .filter((message) => isText(message) && this.messages.includes(message));
    const arrived = own.flatMap(({ idChatMessage, message }) => (here.has(idChatMessage) ? [] : [message]));
    const isComplete = arrived.length >= sent.length;
    const isMissing = ({ message }: ChatMessageModel) => {
      const index = arrived.indexOf(message);
      if (index !== -1) arrived.splice(index, 1);
      return index === -1;
    };
    const missing = sent.filter(isMissing);
    const textsSince = this.messages.filter(
      (message) => isText(message) && !before.includes(message) && isMissing(message),
    );
    return { lostTexts: isComplete ? [] : missing.flatMap(({ message }) => message ?? []), textsSince };
  }
}
