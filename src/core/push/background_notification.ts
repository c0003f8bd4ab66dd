import { notifications as english } from '@assets/lang/en.json';
import { notifications as italian } from '@assets/lang/it.json';
import { notifications as dutch } from '@assets/lang/nl.json';
import { notifications as portuguese } from '@assets/lang/pt.json';
import type { LocalNotification } from '@/platform/notifications/local_notifications';
import type { PushMessage } from '@/platform/push/push_messaging';
import { AppColors } from '@/resources/app_colors';
import { SupportedLanguages } from '../localization/supported_languages';
import { callChannelId, messageChannelId } from './channel_ids';
import { callTexts, contentOf, isIncomingCall, isNotificationHandledLocally } from './push_content';

// No translator runs where the application has no screen.
const texts = { en: english, pt: portuguese, it: italian, nl: dutch };

export interface BackgroundNotification {
  notification: LocalNotification;
  /** The phone rings; otherwise a ringing call has ended. */
  isRinging: boolean;
}

/**
 * What the phone shows and plays for a message that arrives while the application is not in front.
 * Null for a message that the application doesn't announce itself.
 */
export function backgroundNotification(
  message: PushMessage,
  languageCode: string | undefined,
): BackgroundNotification | null {
  const action = contentOf(message)?.action;
  if (!isNotificationHandledLocally(action)) return null;
  const locale = SupportedLanguages.stringToLocale(languageCode);
  const isRinging = isIncomingCall(action);
  const { incoming, missed } = callTexts(locale);
  const channelNames = texts[locale.language];
  return {
    isRinging,
    notification: {
      id: 0,
      title: 'Kelvora',
      body: isRinging ? incoming : missed,
      color: AppColors.iconNotificationBackground.css,
      channelId: isRinging ? callChannelId : messageChannelId,
      channelName: isRinging
        ? channelNames.incommingCallChannelTitle
        : channelNames.highImportanceChannelTitle,
      importance: 'maximum',
      hasSound: action === 'starting',
      payload: JSON.stringify(message.data),
    },
  };
}
