import { platform } from '@/platform/platform';
import { translator } from '../localization/translator';
import { callChannelId, messageChannelId } from './channel_ids';

/** The person can silence each channel in the phone's settings. A channel that exists already stays as it is. */
export async function initNotificationChannels() {
  const ringtoneUri = await platform.ringtone.getUri();
  if (ringtoneUri !== null) await platform.preferences.set('ringtoneUriKey', ringtoneUri);
  await platform.notifications.createChannel({
    id: callChannelId,
    name: translator.text('notifications.incommingCallChannelTitle'),
    description: translator.text('notifications.incommingCallChannelDescription'),
    importance: 'maximum',
  });
  await platform.notifications.createChannel({
    id: messageChannelId,
    name: translator.text('notifications.highImportanceChannelTitle'),
    description: translator.text('notifications.highImportanceChannelDescription'),
    importance: 'high',
  });
}
