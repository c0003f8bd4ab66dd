import { BufferedStream, EventStream } from '@/utils/event_stream';
import type { NotificationTap } from '../notifications/local_notifications';
import { IndexedStore } from '../storage/indexed_store';
import type { PushMessage } from './push_messaging';

/** What the service worker hears first and tells the application. */
export interface WorkerNews {
  /** Arrived while the application is in front. */
  push: PushMessage;
  /** The person tapped the notification that the push service itself had shown. */
  openedPush: PushMessage;
  /** The person tapped one of the application's own notifications; it is the notification's `data`. */
  notificationTap: NotificationTap;
  sharedFiles: File[];
}

export type WorkerNewsMessage = {
  [Kind in keyof WorkerNews]: { news: Kind; value: WorkerNews[Kind]; validUntil?: number };
}[keyof WorkerNews];

type Posted = MessageEvent<WorkerNewsMessage>;

const posted: Record<keyof WorkerNews, BufferedStream<Posted>> = {
  push: new BufferedStream(),
  openedPush: new BufferedStream(),
  notificationTap: new BufferedStream(),
  sharedFiles: new BufferedStream(),
};

// From the page's first moment on: the worker finds it before the application has started there.
navigator.serviceWorker?.addEventListener('message', (event: Posted) => posted[event.data.news].add(event));

/** The page's side: what the worker posts to its client while the application runs. */
export const newsFromWorker = <Kind extends keyof WorkerNews>(kind: Kind): EventStream<WorkerNews[Kind]> =>
  new NewsStream(kind);

/** What comes before anybody listens waits, and the worker hears when it is taken, if it asks for that. */
class NewsStream<Kind extends keyof WorkerNews> extends EventStream<WorkerNews[Kind]> {
  constructor(private readonly kind: Kind) {
    super();
  }

  override listen(listener: (event: WorkerNews[Kind]) => void) {
    return posted[this.kind].listen(({ data, ports }) => {
      // By now the worker has seen to it itself.
      if (data.validUntil !== undefined && Date.now() > data.validUntil) return;
      ports[0]?.postMessage(null);
      listener(data.value as WorkerNews[Kind]);
    });
  }
}

const launchStore = new IndexedStore('launch');

/** Older news belong to a start that the browser refused. */
const longestLaunchMs = 60_000;

interface KeptNews {
  value: WorkerNews[keyof WorkerNews];
  keptAt: number;
}

/** The worker's side: called before it opens the application, which then takes the news over. */
export const keepLaunchNews = ({ news, value }: WorkerNewsMessage) =>
  launchStore.change((entries) => entries.put({ value, keptAt: Date.now() } satisfies KeptNews, news));

export async function takeLaunchNews<Kind extends keyof WorkerNews>(kind: Kind) {
  let kept: KeptNews | undefined;
  const taking = launchStore.changeFound<KeptNews | undefined>(
    (entries) => entries.get(kind),
    (entries, found) => {
      kept = found;
      entries.delete(kind);
    },
  );
  await taking.catch(console.warn);
  if (!kept || Date.now() - kept.keptAt > longestLaunchMs) return null;
  return kept.value as WorkerNews[Kind];
}
