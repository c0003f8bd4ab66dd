/*
 * Carries JSON frames between signed-in people over WebSockets. A message is parsed and then
 * either signs its socket in or goes to handle, which compares issuer, chat and receiver before
 * the chat functions or the conferences act on it. The map of sockets is the shared state: it
 * tells who a frame comes from, whom send reaches and when a person has left. A frame that was
 * handled or refused is recorded at the end.
 */
import type { WSContext, WSEvents } from 'hono/ws';
import type { Account } from '../data/account';
import { otherOf } from '../data/chats';
import type { PlatformData } from '../data/platform_data';
import type { Fault } from '../faults';
import { type Frame, masked } from '../record';
import { addText, checkFile, history, markRead, timeOf } from './chat_frames';
import { Conferences } from './conferences';
import { readFrame, readHeartbeat } from './frames';
import { Refusal } from './refusal';
import { Misfit } from './shapes';
import type { Tokens } from './tokens';

type Content = Record<string, unknown>;

const isObject = (value: unknown): value is Content =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parse(data: unknown): Content {
  try {
    // A binary message is not decoded; it becomes undefined and ends in the same refusal as broken
    // JSON.
    const parsed = typeof data === 'string' ? JSON.parse(data) : undefined;
    if (isObject(parsed)) return parsed;
  } catch {
    // Refused below, like JSON that is no object.
  }
  throw new Refusal(400, 'the frame is not a JSON object in a text');
}

const policyViolation = 1008;
const goingAway = 1001;

/** The sockets for calls and chat. */
export class Signaling {
  /**
   * The callbacks read the sockets when they are called, not now, so it does no harm that the map
   * is set up after this field.
   */
  readonly conferences = new Conferences(
    (to, frame) => this.send(to.username, frame),
    (whom, frame) => this.push(whom.username, frame),
  );
  /** Who signed in on each open socket; null before that. */
  private readonly sockets = new Map<WSContext, string | null>();

  constructor(
    private readonly instance: string,
    private readonly data: PlatformData,
    private readonly tokens: Tokens,
    private readonly record: (frame: Frame) => void,
    private readonly strike: (path: string) => Fault,
  ) {}

  events(): WSEvents {
    return {
      onOpen: (_, socket) => void this.sockets.set(socket, null),
      onMessage: ({ data }, socket) => this.receive(data, socket),
      onClose: (_, socket) => this.forget(socket),
    };
  }

  isReachable(username: string) {
    return [...this.sockets.values()].includes(username);
  }

  /** Sends a frame to every socket of this person, and says to how many. */
  send(username: string, frame: object) {
    // One person may have several sockets open. A result of 0 tells the caller that nobody was
    // reached.
    const open = [...this.sockets].filter(([, user]) => user === username);
    for (const [socket] of open) socket.send(JSON.stringify(frame));
    return open.length;
  }

  private push(username: string, content: object) {
    // The date comes last, so it replaces a date in the content. One push is stored for each token
    // of this person, whether or not a socket is open.
    const message = JSON.stringify({ ...content, date: timeOf(new Date()).replace('T', ' ') });
    for (const [token, user] of this.data.pushTokens) {
      if (user === username) this.data.pushes.push({ token, data: { message } });
    }
  }

  close() {
    this.conferences.close();
    for (const socket of this.sockets.keys()) socket.close(goingAway, 'the platform goes away');
  }

  disconnect(username: string, code = goingAway) {
    // The entry stays in the map until the close event arrives and forget removes it.
    for (const [socket, user] of this.sockets) if (user === username) socket.close(code, 'as it was told to');
  }

  private forget(socket: WSContext) {
    // The name has to be read before the entry is deleted. Conferences are left when the last
    // socket of a person has gone: with two open, closing one changes nothing there. A socket
    // without a sign-in holds null and is passed over.
    const username = this.sockets.get(socket);
    this.sockets.delete(socket);
    if (username && !this.isReachable(username)) this.conferences.leave(this.data.account(username)!);
  }

  private receive(data: unknown, socket: WSContext) {
    const received: Frame = {
      time: new Date().toISOString(),
      instance: this.instance,
      user: this.sockets.get(socket) ?? null,
      frame: {},
      refusal: null,
    };
    try {
      const frame = parse(data);
      const { authentication } = frame;
      // The record gets a copy with the authentication masked, while signIn below works with the
      // original. This is set before the frame is judged, so a refused frame is recorded with its
      // content; a text that does not parse leaves an empty object.
      received.frame = isObject(authentication)
        ? { ...frame, authentication: masked(authentication) }
        : frame;
      // A second sign-in on the same socket replaces the name. If signIn throws, the map is left
      // as it was and the socket is closed below.
      if (frame.action === 'authentication') {
        received.user = this.signIn(authentication);
        this.sockets.set(socket, received.user);
      } else if (received.user === null) {
        // Whatever else the frame wanted is lost.
        socket.send(JSON.stringify({ action: 'nosession' }));
      } else this.handle(frame, this.data.account(received.user)!);
    } catch (error) {
      // These two errors are answers to the sender: the message goes into the record and into the
      // closing of the socket. Another error is thrown on, and the frame is then not recorded.
      if (!(error instanceof Refusal || error instanceof Misfit)) throw error;
      received.refusal = error.message;
      socket.close(policyViolation, error.message);
    }
    this.record(received);
  }

  private handle(sent: Content, sender: Account) {
    // A heartbeat leaves here, before readFrame, because it is not checked for issuer, receiver or
    // chat.
    if (sent.key === 'hb') return void readHeartbeat(sent);
    const read = readFrame(sent);
    const { issuer, receiver, idChat } = read.frame;
    const { chats } = this.data;
    // The issuer is what the frame claims; the sender is the account that this socket signed in
    // with.
    if (issuer.username !== sender.username) throw new Refusal(403, 'the issuer is someone else');
    const chat = chats.find(idChat, sender);
    if (!chat || otherOf(chat, sender).username !== receiver.username) {
      throw new Refusal(403, `${sender.username} has no chat ${idChat} with the receiver`);
    }
    const other = otherOf(chat, sender);
    switch (read.kind) {
      case 'chatconference/get_messages':
        return this.answer(sender.username, history(chats, sender, read.frame));
      case 'chatconference/send_message':
        return this.send(other.username, addText(chats, sender, chat, read.frame));
      case 'chatconference/set_readed':
        return markRead(chats, sender, read.frame);
      case 'fileshare':
        // Stands before the sending, so that a file refused here never reaches the other person.
        checkFile(chats, sender, read.frame);
        return this.send(other.username, read.frame);
      case 'videoconference/starting':
      case 'videoconference/starting_appointment':
        return this.conferences.start(sender, other, read.frame);
      default:
        return this.conferences.receive(read.kind, sender, read.frame);
    }
  }

  private answer(username: string, frame: { action: string }) {
    // The fault is looked up under a path made from the action. A drop wins over a delay. After a
    // delay, send looks for the sockets afresh, so someone who left in the meantime gets nothing.
    const { delayMs = 0, drop } = this.strike(`/signaling/${frame.action}`);
    if (drop) return;
    if (delayMs > 0) setTimeout(() => this.send(username, frame), delayMs);
    else this.send(username, frame);
  }

  private signIn(authentication: unknown) {
    if (!isObject(authentication)) throw new Refusal(400, 'the authentication is missing');
    // The name comes from the token, and the one in the frame merely has to agree. A missing
    // access token arrives here as the text "undefined".
    const username = this.tokens.verifyToken(String(authentication.accessToken));
    if (authentication.username !== username) throw new Refusal(403, 'the token belongs to someone else');
    return username;
  }
}
