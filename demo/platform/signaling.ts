import type { WSContext, WSEvents } from 'hono/ws';
import { type Frame, masked } from '../record';
import { Refusal } from './refusal';
import type { Tokens } from './tokens';

type Content = Record<string, unknown>;

const isObject = (value: unknown): value is Content =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parse(data: unknown): Content {
  try {
    const parsed = typeof data === 'string' ? JSON.parse(data) : undefined;
    if (isObject(parsed)) return parsed;
  } catch {
    // Refused below, like JSON that is no object.
  }
  throw new Refusal(400, 'the frame is not a JSON object in a text');
}

const policyViolation = 1008;
const goingAway = 1001;

/** The sockets for calls and chat. It takes frames in and keeps them; no call comes about yet. */
export class Signaling {
  /** Who signed in on each open socket; null before that. */
  private readonly sockets = new Map<WSContext, string | null>();

  constructor(
    private readonly instance: string,
    private readonly tokens: Tokens,
    private readonly record: (frame: Frame) => void,
  ) {}

  events(): WSEvents {
    return {
      onOpen: (_, socket) => void this.sockets.set(socket, null),
      onMessage: ({ data }, socket) => this.receive(data, socket),
      onClose: (_, socket) => void this.sockets.delete(socket),
    };
  }

  /** Sends a frame to every socket of this person, and says to how many. */
  send(username: string, frame: Content) {
    const open = [...this.sockets].filter(([, user]) => user === username);
    for (const [socket] of open) socket.send(JSON.stringify(frame));
    return open.length;
  }

  close() {
    for (const socket of this.sockets.keys()) socket.close(goingAway, 'the platform goes away');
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
      received.frame = isObject(authentication)
        ? { ...frame, authentication: masked(authentication) }
        : frame;
      if (frame.action === 'authentication') {
        received.user = this.signIn(authentication);
        this.sockets.set(socket, received.user);
      } else if (received.user === null) {
        socket.send(JSON.stringify({ action: 'nosession' }));
      }
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      received.refusal = error.message;
      socket.close(policyViolation, error.message);
    }
    this.record(received);
  }

  private signIn(authentication: unknown) {
    if (!isObject(authentication)) throw new Refusal(400, 'the authentication is missing');
    const username = this.tokens.verifyToken(String(authentication.accessToken));
    if (authentication.username !== username) throw new Refusal(403, 'the token belongs to someone else');
    return username;
  }
}
