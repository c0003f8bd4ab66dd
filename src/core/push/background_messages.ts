import { platform } from '@/platform/platform';
import type { PushMessage } from '@/platform/push/push_messaging';
import * as Utils from '@/utils/logging';
import { backgroundNotification } from './background_notification';

/**
 * A message has arrived while the application is not in front. This runs in a context of its own, which lives only
 * for it: no session, no screen, no texts loaded.
 */
export async function onBackgroundMessage(message: PushMessage) {
  const bodyKey = message.notification?.bodyLocKey ?? null;
  await Utils.log(`onBackgroundMessage: ${bodyKey}, ${JSON.stringify(message.data)}`);
  const announced = backgroundNotification(message, platform.preferences.get<string>('languageCodeKey'));
  if (!announced || !(await platform.notifications.areEnabled())) return;
  await platform.notifications.show(announced.notification);
  if (announced.isRinging) await platform.ringtone.play();
  else await platform.ringtone.stop();
}
