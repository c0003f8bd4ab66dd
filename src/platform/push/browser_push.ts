import type { RemoteConfig } from '../remote_config/remote_config';
import type { PushMessaging } from './push_messaging';
import { newsFromWorker, takeLaunchNews } from './worker_news';

/** The server platform sends its messages through Firebase, which needs a token of its own for each browser. */
export const browserPush = (remoteConfig: RemoteConfig): PushMessaging => ({
  async getToken() {
    const registration = await navigator.serviceWorker.getRegistration();
    const project = remoteConfig.get('firebase');
    if (!registration || !project) throw new Error('This installation receives no push messages');
    const { firebaseToken } = await import('./firebase_token');
    return firebaseToken(registration, JSON.parse(project));
  },
  async whenReachable() {
    if (!remoteConfig.get('firebase')) await never;
    await navigator.serviceWorker.ready;
    await notificationsAllowed();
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

const never = new Promise(() => {});

/** The person can allow them at any time, in the browser's settings too. */
async function notificationsAllowed() {
  const permission = await navigator.permissions.query({ name: 'notifications' });
  while (permission.state !== 'granted') {
    await new Promise((resolve) => permission.addEventListener('change', resolve, { once: true }));
  }
}
