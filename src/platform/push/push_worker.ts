import { atMost } from '@/utils/waiting';
import type { NotificationTap } from '../notifications/local_notifications';
import { notificationPictures } from '../notifications/notification_pictures';
import { oneAtATime } from '../notifications/one_at_a_time';
import { openPages, worker } from '../worker/worker_scope';
import type { PushMessage } from './push_messaging';
import { keepLaunchNews, type WorkerNewsMessage } from './worker_news';

/** Whoever calls waits no longer for a page that doesn't listen. */
const confirmationMs = 1000;

/** Kept in the notifications that the push service's message asks for. */
export interface OpenedPush {
  openedPush: PushMessage;
}

interface Handlers {
  /** Whoever closed the application while they signed out. The server may not have heard of it, and goes on sending. */
  hasPersonLeft(): Promise<boolean>;
  onBackgroundMessage(message: PushMessage): Promise<void>;
  /** The person has swiped one of the application's own notifications away. */
  onDismissed(notification: NotificationTap): Promise<void>;
}

/** Hands messages to the page in front, or to the handler, and taps to a page, which it opens if need be. */
export function receivePushes({ hasPersonLeft, onBackgroundMessage, onDismissed }: Handlers) {
  let handled: Promise<unknown> = Promise.resolve();
  worker.addEventListener('push', (event) => {
    const read = event.data?.json() as PushMessage;
    const message = { ...read, data: read.data ?? {} };
    const taking = isTakenInFront(message);
    // A phone that finds its network again gets many at once, and a call's end must not overtake its beginning.
    const handling = handled.then(async () => {
      if (await taking) return;
      // While a page is open, the person can still decide to stay.
      if ((await openPages()).length === 0 && (await hasPersonLeft())) return endSubscription();
      await showPushed(message);
      await onBackgroundMessage(message);
    });
    handled = handling.catch(console.warn);
    event.waitUntil(handling);
  });
  worker.addEventListener('notificationclose', (event) => {
    const { data } = event.notification;
    if (data && !('openedPush' in data)) event.waitUntil(onDismissed(data));
  });
  worker.addEventListener('notificationclick', (event) => {
    event.notification.close();
    event.waitUntil(tell(newsOf(event.notification.data)));
  });
}

/** What was sent to this address reaches nobody any more. The next sign-in obtains another one. */
async function endSubscription() {
  await (await worker.registration.pushManager.getSubscription())?.unsubscribe();
}

/** The notification that the push service's message asks for. */
async function showPushed(message: PushMessage) {
  if (!message.notification) return;
  const { title = 'Kelvora', body } = message.notification;
  const data = { openedPush: message } satisfies OpenedPush;
  const pictures = await notificationPictures();
  await oneAtATime(() => worker.registration.showNotification(title, { ...pictures, body, data }));
}

/** A page can be seen before its application listens, and while it closes. */
async function isTakenInFront(message: PushMessage): Promise<boolean> {
  const pages = await openPages();
  const inFront = pages.filter(({ visibilityState }) => visibilityState === 'visible');
  if (inFront.length === 0) return false;
  const validUntil = Date.now() + confirmationMs;
  // Each shows the same notification, which the phone shows once.
  const confirmations = inFront.map((page) => {
    const { port1, port2 } = new MessageChannel();
    page.postMessage({ news: 'push', value: message, validUntil } satisfies WorkerNewsMessage, [port2]);
    return new Promise<true>((resolve) => {
      port1.onmessage = () => resolve(true);
    });
  });
  return atMost(confirmationMs, Promise.race(confirmations), false);
}

function newsOf(data: OpenedPush | NotificationTap): WorkerNewsMessage {
  if ('openedPush' in data) return { news: 'openedPush', value: data.openedPush };
  return { news: 'notificationTap', value: data };
}

async function tell(news: WorkerNewsMessage) {
  const [page] = await openPages();
  if (!page) {
    await keepLaunchNews(news);
    await worker.clients.openWindow('/');
    return;
  }
  page.postMessage(news);
  await page.focus();
}
