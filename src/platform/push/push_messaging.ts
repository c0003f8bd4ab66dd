import type { EventStream } from '@/utils/event_stream';

export interface PushMessage {
  data: Record<string, string>;
  /** What the phone shows by itself while the application is not in front. */
  notification?: { title?: string; body?: string; bodyLocKey?: string };
}

export interface PushMessaging {
  /** This device's address for push messages. */
  getToken(): Promise<string>;
  /** Resolves as soon as the device can have an address without a question to the person; never where it can't. */
  whenReachable(): Promise<void>;
  /** No message to the present address arrives any more. The next `getToken` gives a new one. */
  deleteToken(): Promise<void>;
  /** Messages that arrive while the application is in front. */
  readonly messages: EventStream<PushMessage>;
  /** Messages whose notification was tapped while the application ran in the background. */
  readonly openedMessages: EventStream<PushMessage>;
  /** The message whose notification started the application. */
  getInitialMessage(): Promise<PushMessage | null>;
}
