import type { NotificationTap } from '@/platform/notifications/local_notifications';
import { platform } from '@/platform/platform';
import type { PushMessage } from '@/platform/push/push_messaging';
import * as Utils from '@/utils/logging';
import { conferenceOf, doesAnotherRing, hasCallEnded, noteCallEnd, noteRingingCall } from './announced_calls';
import { noteNews } from './background_news';
import { backgroundNotification } from './background_notification';
import { contentInPayload, contentOf, isIncomingCall, isNotificationHandledLocally } from './push_content';

/**
 * A message has arrived while the application is not in front. This runs in a context of its own, which lives only
 * for it: no session, no screen, no texts loaded.
 */
export async function onBackgroundMessage(message: PushMessage) {
  const bodyKey = message.notification?.bodyLocKey ?? null;
  await Utils.log(`onBackgroundMessage: ${bodyKey}, ${JSON.stringify(message.data)}`);
  const known = unlessEnded(message);
  if (!isIncomingCall(contentOf(known)?.action)) await noteNews();
  if (!(await noteCall(known))) return;
  const announced = backgroundNotification(known, platform.preferences.get<string>('languageCodeKey'));
  if (!announced || !(await platform.notifications.areEnabled())) return;
  await platform.notifications.show(announced.notification);
  if (announced.isRinging) await platform.ringtone.play();
  else await platform.ringtone.stop();
}

/** Whoever swipes the notification of a call away wants to hear it no more. */
export async function onNotificationDismissed({ payload }: NotificationTap) {
  if (isIncomingCall(contentInPayload(payload)?.action)) await platform.ringtone.stop();
}

/** A call whose end has come before it is one that was missed, also for whoever taps its notification later. */
function unlessEnded(message: PushMessage): PushMessage {
  const content = contentOf(message);
  if (!content || !isIncomingCall(content.action) || !hasCallEnded(conferenceOf(content))) return message;
  return { data: { ...message.data, message: JSON.stringify({ ...content, action: 'not_answered' }) } };
}

/** False when there is nothing to tell. */
async function noteCall(message: PushMessage): Promise<boolean> {
  const content = contentOf(message);
  if (!content || !isNotificationHandledLocally(content.action)) return false;
  if (isIncomingCall(content.action)) {
    await noteRingingCall(message);
    return true;
  }
  const conference = conferenceOf(content);
  // There is one notification for all calls.
  const isConcealed = doesAnotherRing(conference);
  await noteCallEnd(conference);
  return !isConcealed;
}
