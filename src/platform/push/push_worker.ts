import type { NotificationTap } from '../notifications/local_notifications';
import { notificationPictures } from '../notifications/notification_pictures';
import { openPages, worker } from '../worker/worker_scope';
import type { PushMessage } from './push_messaging';
import { keepLaunchNews, type WorkerNewsMessage } from './worker_news';

/** Kept in the notifications that the push service's message asks for. */
export interface OpenedPush {
  openedPush: PushMessage;
}

/** Hands messages to the page in front, or to the handler, and taps to a page, which it opens if need be. */
export function receivePushes(onBackgroundMessage: (message: PushMessage) => Promise<void>) {
  worker.addEventListener('push', (event) => {
    const message = event.data?.json() as PushMessage;
    event.waitUntil(receive({ ...message, data: message.data ?? {} }, onBackgroundMessage));
  });
  worker.addEventListener('notificationclick', (event) => {
    event.notification.close();
    event.waitUntil(tell(newsOf(event.notification.data)));
  });
}

async function receive(message: PushMessage, onBackgroundMessage: (message: PushMessage) => Promise<void>) {
  const pages = await openPages();
  const inFront = pages.filter(({ visibilityState }) => visibilityState === 'visible');
  if (inFront.length > 0) {
    // Each shows the same notification, which the phone shows once; one of them may be closing.
    for (const page of inFront)
      page.postMessage({ news: 'push', value: message } satisfies WorkerNewsMessage);
    return;
  }
  if (message.notification) {
    const { title = 'Kelvora', body } = message.notification;
    const data = { openedPush: message } satisfies OpenedPush;
    const pictures = await notificationPictures();
    await worker.registration.showNotification(title, { ...pictures, body, data });
  }
  await onBackgroundMessage(message);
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
