import type { PushMessaging } from './push_messaging';
import { newsFromWorker, takeLaunchNews } from './worker_news';

/** The public key under which the server platform sends push messages to browsers. */
const serverKey = import.meta.env.VITE_PUSH_KEY as string | undefined;

export const browserPush = (): PushMessaging => ({
  async getToken() {
    const registration = await navigator.serviceWorker.getRegistration();
    if (!registration || !serverKey) throw new Error('This installation receives no push messages');
    const subscription = await registration.pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: serverKey,
    });
    return JSON.stringify(subscription);
  },
  async deleteToken() {
    const registration = await navigator.serviceWorker.getRegistration();
    const subscription = await registration?.pushManager.getSubscription();
    await subscription?.unsubscribe();
  },
  messages: newsFromWorker('push'),
  openedMessages: newsFromWorker('openedPush'),
  getInitialMessage: () => takeLaunchNews('openedPush'),
});
