import { platform } from '@/platform/platform';

/** The notification that stands while the background service runs. */
export const passiveModeNotificationId = 888;
const passiveModeChannel = 'Kelvora_Passive_Mode';

/** What the application needs of the service that measures while it is not on screen. */
export const PassiveModeHelper = {
  initialize: () =>
    platform.notifications.createChannel({
      id: passiveModeChannel,
      name: passiveModeChannel,
      description: '',
      importance: 'high',
    }),
};
