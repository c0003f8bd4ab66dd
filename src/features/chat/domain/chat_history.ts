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
  /** The newest messages, where this asks for what lies between them and those that are here. */
  later?: readonly ChatMessageModel[];
}

interface Taken {
  isOlder: boolean;
  /** Texts that have never reached the server. */
  lostTexts: readonly string[];
  /** What lies before this message has to be asked for first. */
  missingBefore?: number;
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
  /** The newest messages have been here once: whatever of them is unknown has been written since. */
  private isLoaded = false;

  constructor(private readonly isOutgoing: (message: ChatMessageModel) => boolean) {}

  get oldestId() {
    return this.messages.find((message) => !isText(message))?.idChatMessage;
  }

  /** Whatever has a higher id has been written since. Null while that isn't known. */
  get newestId() {
    return this.loose ? null : Math.max(...idsOf(this.messages));
  }

  /** The server has not told yet whether all texts have arrived. */
  get isUnsettled() {
    return this.messages.some(isText);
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

  /** Puts in what the server has answered, however late. Null when nobody here waits for it. */
  take(answer: readonly ChatMessageModel[]): Taken | null {
    const page = answer.toSorted((a, b) => a.time.getTime() - b.time.getTime());
    const newestId = Math.max(...idsOf(page));
    const newest = this.questions.find(({ before }) => before === undefined);
    const question =
      newest && newestId >= newest.newestId
        ? newest
        : this.questions.find(({ before }) => before !== undefined && newestId < before);
    if (!question) {
      // Another phone of the same person may have asked. It can still tell what is missing here.
      if (this.oldestId === undefined || this.isJoined(page)) this.putIn(page, []);
      return null;
    }
    this.questions = this.questions
      .filter((each) => each !== question)
      .map((each) => ({ ...each, newestId: Math.max(each.newestId, newestId) }));
    const { later = [], messagesBefore } = question;
    if (question !== newest && later.length === 0) {
      this.takeOlder(page, question);
      return { isOlder: true, lostTexts: [] };
    }
    const whole = [...page, ...later];
    if (page.length > 0 && this.leavesDoubt(whole, messagesBefore)) {
      const missingBefore = Math.min(...idsOf(whole));
      this.questions = [...this.questions, { ...question, before: missingBefore, later: whole }];
      return { isOlder: false, lostTexts: [], missingBefore };
    }
    const lostTexts = this.putIn(whole, messagesBefore);
    if (whole.length === 0) this.allMessagesLoaded = true;
    this.loose = null;
    this.isLoaded = true;
    return { isOlder: false, lostTexts };
  }

  /** So much was missed that these messages don't tell whether a text has arrived. */
  private leavesDoubt(page: readonly ChatMessageModel[], messagesBefore: readonly ChatMessageModel[]) {
    return (
      this.isLoaded && this.oldestId !== undefined && messagesBefore.some(isText) && !this.isJoined(page)
    );
  }

  private takeOlder(page: readonly ChatMessageModel[], { before }: Question) {
    const ids = idsOf(page);
    const isNext = before === this.oldestId;
    // The newest messages may have come meanwhile, and what was here has gone.
    if (!isNext && !this.messages.some(({ idChatMessage }) => ids.has(idChatMessage))) return;
    if (isNext) this.allMessagesLoaded = page.length === 0;
    const start = Math.max(0, this.indexFrom(Math.min(...ids)));
    const later = this.messages.slice(start).filter(({ idChatMessage }) => !ids.has(idChatMessage));
    this.messages = [...this.messages.slice(0, start), ...page, ...later];
  }

  /** It follows on what is here without a hole. */
  private isJoined(page: readonly ChatMessageModel[]) {
    const ids = idsOf(page);
    return this.messages.some((message) => ids.has(message.idChatMessage) && !this.loose?.has(message));
  }

  /** Answers which texts the server should have heard, and hasn't. */
  private putIn(page: readonly ChatMessageModel[], messagesBefore: readonly ChatMessageModel[]) {
    const { messages, oldestId = Number.POSITIVE_INFINITY } = this;
    const ids = idsOf(page);
    const newestId = Math.max(...ids);
    const { lostTexts, textsSince } = this.settleTexts(page, this.startOf(page), messagesBefore);
    // Whoever reads what lies further back stays there, unless something is missing in between.
    const isJoined = this.isJoined(page);
    const start = isJoined ? this.startOf(page) : 0;
    const since = messages
      .slice(start)
      .filter((message) =>
        isText(message) ? textsSince.includes(message) : message.idChatMessage > newestId,
      );
    this.messages = [...messages.slice(0, start), ...page, ...since];
    this.allMessagesLoaded &&= isJoined && oldestId <= Math.min(...ids);
    return lostTexts;
  }

  private indexFrom(id: number) {
    return this.messages.findIndex(({ idChatMessage }) => idChatMessage >= id);
  }

  /** From where on the newest messages tell what has become of those that are here. */
  private startOf(page: readonly ChatMessageModel[]) {
    const { messages } = this;
    if (this.oldestId === undefined) {
      return page.length < chatPageSize ? 0 : Math.max(0, messages.length - page.length);
    }
    let start = this.indexFrom(Math.min(...idsOf(page)));
    if (start === -1) return messages.length;
    // Texts that were sent just before the first common message stand there under an id.
    const { idChatMessage: common } = messages[start]!;
    let sentCount = page.filter((each) => this.isOutgoing(each) && each.idChatMessage < common).length;
    for (; sentCount > 0 && start > 0 && isText(messages[start - 1]!); sentCount -= 1) start -= 1;
    return start;
  }

  /**
   * The server has all that it heard before it was asked for the newest messages. It may keep a text in another form:
   * one counts as lost only when there are fewer than were sent.
   */
  private settleTexts(
    page: readonly ChatMessageModel[],
    start: number,
    messagesBefore: readonly ChatMessageModel[],
  ) {
    const { messages } = this;
    const here = idsOf(messages);
    const before = new Set(messagesBefore);
    const sent = messages.slice(start).filter((each) => isText(each) && before.has(each));
    const written = messages.filter((each) => isText(each) && !before.has(each));
    const [first = written[0]] = sent;
    // What was written before them is none of them.
    const earlierId = Math.max(...idsOf(messages.slice(0, messages.indexOf(first!))));
    const arrived = page
      .filter(
        (each) => this.isOutgoing(each) && !here.has(each.idChatMessage) && each.idChatMessage > earlierId,
      )
      .map(({ message }) => message);
    const isMissing = ({ message }: ChatMessageModel) => {
      const index = arrived.indexOf(message);
      if (index !== -1) arrived.splice(index, 1);
      return index === -1;
    };
    const missing = sent.filter(isMissing);
    const textsSince = written.filter(isMissing);
    // What is left over may be theirs.
    const isComplete = this.isLoaded && arrived.length >= missing.length;
    return { lostTexts: isComplete ? [] : missing.flatMap(({ message }) => message ?? []), textsSince };
  }
}
