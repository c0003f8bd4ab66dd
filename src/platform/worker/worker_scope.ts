/** An event for which the worker stays awake until the promise is settled. */
interface LastingEvent extends Event {
  waitUntil(work: Promise<unknown>): void;
}

interface WorkerEvents {
  install: LastingEvent;
  activate: LastingEvent;
  push: LastingEvent & { data: { json(): unknown } | null };
  notificationclick: LastingEvent & { notification: Notification };
  fetch: LastingEvent & { request: Request; respondWith(response: Promise<Response>): void };
  message: LastingEvent & { data: unknown };
}

interface OpenPage {
  visibilityState: DocumentVisibilityState;
  frameType: 'top-level' | 'nested' | 'auxiliary' | 'none';
  postMessage(message: unknown): void;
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

export const worker = self as unknown as WorkerScope;

/** The pages that show the application, also one that an earlier worker serves; not its hidden frames. */
export async function openPages() {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return pages.filter(({ frameType }) => frameType !== 'nested');
}
