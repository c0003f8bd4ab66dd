import type { OpenedPush } from '../push/push_worker';
import { newsFromWorker, takeLaunchNews } from '../push/worker_news';
import { worker } from '../worker/worker_scope';
import type { LocalNotifications, NotificationTap, StandingNotification } from './local_notifications';
import { notificationPictures } from './notification_pictures';
import { oneAtATime } from './one_at_a_time';

/** The worker shows notifications too, for messages that arrive while the application is not in front. */
const findRegistration = async () =>
  'registration' in self ? worker.registration : navigator.serviceWorker.getRegistration();

/** The service worker shows them and hears the taps, so that they work after the page has gone. */
export const browserNotifications = (): LocalNotifications => ({
  areEnabled: async () => 'Notification' in self && Notification.permission === 'granted',
  // The person sets the sounds of a page in the browser, for all its notifications.
  createChannel: async () => {},
  async show({ id, title, body, importance, hasSound, payload }) {
    const registration = await findRegistration();
    if (!registration) throw new Error('Without its service worker the application shows no notifications');
    if (importance === 'minimal') {
      // A browser has no quiet place for it: it only takes away what stood there before.
      for (const earlier of await registration.getNotifications({ tag: String(id) })) earlier.close();
      return;
    }
    const options = {
      ...(await notificationPictures()),
      body: body ?? '',
      tag: String(id),
      renotify: true,
      silent: !hasSound,
      data: { id, payload } satisfies NotificationTap,
    };
    await oneAtATime(() => registration.showNotification(title, options));
  },
  async removeWhere(test) {
    const registration = await findRegistration();
    const shown = await oneAtATime(async () => registration?.getNotifications());
    for (const notification of shown ?? []) {
      if (test(standing(notification.data))) notification.close();
    }
  },
  taps: newsFromWorker('notificationTap'),
  getLaunchTap: () => takeLaunchNews('notificationTap'),
});

/** Without data it is the browser's own: it shows one for a message of which the application has shown nothing. */
function standing(data: NotificationTap | OpenedPush | null): StandingNotification {
  if (data && 'openedPush' in data) return { id: null, payload: JSON.stringify(data.openedPush.data) };
  return data ?? { id: null, payload: null };
}
