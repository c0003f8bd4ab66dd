import type { PrecacheEntry } from 'workbox-precaching';
import { onBackgroundMessage, onNotificationDismissed } from './core/push/background_messages';
import { callChannelId } from './core/push/channel_ids';
import { isPassingSessionLeft } from './core/session/passing_session';
import { receiveSharedFiles } from './platform/links/share_target';
import { browserLogFile } from './platform/log_file/browser_log_file';
import { browserNotifications } from './platform/notifications/browser_notifications';
import type { LocalNotification } from './platform/notifications/local_notifications';
import { installPlatform, type Platform } from './platform/platform';
import { browserPreferences } from './platform/preferences/browser_preferences';
import { receivePushes } from './platform/push/push_worker';
import { browserRingtone } from './platform/ringtone/browser_ringtone';
import { storeLibrariesAtFirstUse } from './platform/worker/libraries';
import { serveOffline } from './platform/worker/offline_shell';

declare const self: { __WB_MANIFEST: PrecacheEntry[] };

/** The facilities that exist without a page. */
async function workerPlatform() {
  const notifications = browserNotifications();
  return {
    logFile: browserLogFile,
    notifications: {
      ...notifications,
      // Only an open page can play the ringtone: a call must be heard without one too.
      show: (notification: LocalNotification) =>
        notifications.show({
          ...notification,
          hasSound: notification.hasSound || notification.channelId === callChannelId,
        }),
    },
    preferences: await browserPreferences(),
    ringtone: browserRingtone,
  } as Partial<Platform> as Platform;
}

receivePushes({
  async hasPersonLeft() {
    installPlatform(await workerPlatform());
    return isPassingSessionLeft();
  },
  async onBackgroundMessage(message) {
    installPlatform(await workerPlatform());
    await onBackgroundMessage(message);
  },
  async onDismissed(notification) {
    installPlatform(await workerPlatform());
    await onNotificationDismissed(notification);
  },
});
receiveSharedFiles();
storeLibrariesAtFirstUse();
serveOffline(self.__WB_MANIFEST);
