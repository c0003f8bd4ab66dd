import { initializeApp } from '@firebase/app';
import { getMessaging, getToken } from '@firebase/messaging';
import { fromBase64Url } from '@/utils/base64_url';

/** The project through which the server platform sends its push messages. */
export interface FirebaseProject {
  projectId: string;
  appId: string;
  apiKey: string;
  messagingSenderId: string;
  /** The public key of the project's web push certificates. */
  vapidKey: string;
}

/** Asks the person whether notifications may be shown, if nobody has yet. */
export async function firebaseToken(
  serviceWorkerRegistration: ServiceWorkerRegistration,
  { vapidKey, ...project }: FirebaseProject,
): Promise<string> {
  await giveUpForeign(serviceWorkerRegistration.pushManager, vapidKey);
  const messaging = getMessaging(initializeApp(project, project.appId));
  return getToken(messaging, { vapidKey, serviceWorkerRegistration });
}

/** Firebase takes over whatever subscription there is, but reaches only those made with its own key. */
async function giveUpForeign(pushManager: PushManager, vapidKey: string) {
  const subscription = await pushManager.getSubscription();
  if (!subscription) return;
  const key = new Uint8Array(subscription.options.applicationServerKey ?? []);
  if (String(key) !== String(fromBase64Url(vapidKey))) await subscription.unsubscribe();
}
