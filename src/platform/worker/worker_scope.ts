/** An event for which the worker stays awake until the promise is settled. */
interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}

export interface FetchEvent extends LastingEvent {
  request: Request;
  /** The page that asks; for a document, the one whose place it takes, if any. */
  clientId: string;
  respondWith(response: Promise<Response>): void;
}

interface WorkerEvents {
  install: LastingEvent;
  activate: LastingEvent;
  push: LastingEvent & { data: { json(): unknown } | null };
  notificationclick: LastingEvent & { notification: Notification };
  notificationclose: LastingEvent & { notification: Notification };
  fetch: FetchEvent;
  message: LastingEvent & { data: unknown };
}

interface OpenPage {
  id: string;
  visibilityState: DocumentVisibilityState;
  frameType: 'top-level' | 'nested' | 'auxiliary' | 'none';
  postMessage(message: unknown, transfer?: Transferable[]): void;
  focus(): Promise<unknown>;
}

/** What this application uses of a service worker's context. The compiler knows that of a page only. */
interface WorkerScope {
  registration: ServiceWorkerRegistration;
  clients: {
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<OpenPage[]>;
    openWindow(address: string): Promise<unknown>;
  };
  skipWaiting(): Promise<void>;
  addEventListener<Kind extends keyof WorkerEvents>(
    kind: Kind,
    listener: (event: WorkerEvents[Kind]) => void,
  ): void;
}

/** Tells a worker that waits to take the place of the present one. */
export const takeOver = 'takeOver';

export const worker = self as unknown as WorkerScope;

/** The pages that show the application, also one that an earlier worker serves; not its hidden frames. */
export async function openPages() {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return pages.filter(({ frameType }) => frameType !== 'nested');
}
