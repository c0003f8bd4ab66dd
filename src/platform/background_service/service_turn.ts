import { EventStream } from '@/utils/event_stream';
import { pause } from '@/utils/waiting';
import type { SentReading } from './background_service';

// The service's page loads this before everything else: it has to stay small.

const name = 'background service';

/**
 * The application can be open in several windows, but only one service runs: otherwise everything would be sent twice.
 * Resolves when it is this context's turn, which lasts as long as the context.
 */
export const waitForTurn = () =>
  new Promise<void>((resolve, reject) => {
    const holding = navigator.locks.request(name, () => {
      resolve();
      return new Promise(() => {});
    });
    holding.catch(reject);
  });

/** Ends this context at once, and its turn with it. */
export const endTurn = () => frameElement?.remove();

export async function isServiceRunning() {
  const { held = [] } = await navigator.locks.query();
  return held.some((lock) => lock.name === name);
}

const startLimitMs = 10_000;

/** Answers whether a service that is being started has begun. */
export async function hasServiceBegun(): Promise<boolean> {
  const end = Date.now() + startLimitMs;
  while (!(await isServiceRunning())) {
    if (Date.now() > end) return false;
    await pause(100);
  }
  return true;
}

/** What the application and the service tell each other. */
type Message = 'stopService' | 'readingsSent';

function tell(message: Message, content?: unknown) {
  const sender = new BroadcastChannel(name);
  sender.postMessage({ message, content });
  sender.close();
}

function heard<Content>(message: Message): EventStream<Content> {
  const stream = new EventStream<Content>();
  new BroadcastChannel(name).addEventListener('message', ({ data }) => {
    if (data.message === message) stream.add(data.content);
  });
  return stream;
}

export const requestStop = () => tell('stopService');
export const stopRequests = () => heard<void>('stopService');
export const tellReadingsSent = (readings: readonly SentReading[]) => tell('readingsSent', readings);
export const readingsSent = () => heard<readonly SentReading[]>('readingsSent');
