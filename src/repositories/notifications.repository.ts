import { NotificationModel } from '@/models/notification.model';
import { NotificationSettingsModel } from '@/models/notification_settings.model';
import { listOf, nested } from '@/models/record';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';

const contactPreferencesPath = '/rest/WsDataManager/Preferences/Contact';
const notifications = listOf(nested(() => NotificationModel));

/** Everything that is asked of the server about notifications. */
export class NotificationsRepository extends BaseRepository {
  getNotificationsByPage(pageNumber: number, username: string): Promise<readonly NotificationModel[] | null> {
    return this.attempt(
      'getNotificationsByPage',
      async () => {
        const queryParameters = { username, pageNumber: String(pageNumber), itemsPerPage: '10' };
        const response = await dioClient.get('/rest/WsDataManager/Notifications', { queryParameters });
        return notifications.read(response.dataOrFail('Error getting notifications by page'));
      },
      null,
    );
  }

  setNotificationViewed(idNotification: number) {
    return this.send(
      'setNotificationViewed',
      '/rest/WsDataManager/Notification/Viewed',
      { idNotification: String(idNotification), resolved: 'false', noteMessage: '' },
      'Error setting notification as viewed',
    );
  }

  registerFcmToken(token: string) {
    return this.send(
      'registerFcmToken',
      '/rest/WsDataManager/Firebase/Register',
      { token },
      'Error registering Firebase Cloud Messaging token',
    );
  }

  unregisterFcmToken(token: string) {
    return this.send(
      'unregisterFcmToken',
      '/rest/WsDataManager/Firebase/Unregister',
      { token },
      'Error unregistering Firebase Cloud Messaging token',
    );
  }

  /** An old answer would undo what was changed since, with the next change. */
  getNotificationsSettings(): Promise<NotificationSettingsModel | null> {
    return this.attempt(
      'getNotificationsSettings',
      async () => {
        const response = await dioClient.get(contactPreferencesPath, { isKept: false });
        return NotificationSettingsModel.fromJson(
          response.dataOrFail('Error getting notifications settings'),
        );
      },
      null,
    );
  }

  setNotificationsSettings({ email, iptv, sms }: { email: boolean; iptv: boolean; sms: boolean }) {
    return this.send(
      'setNotificationsSettings',
      contactPreferencesPath,
      { email: String(email), iptv: String(iptv), sms: String(sms) },
      'Error setting notifications settings',
    );
  }

  private send(method: string, path: string, body: Record<string, string>, failure: string) {
    return this.succeeds(method, async () => (await dioClient.post(path, { body })).dataOrFail(failure));
  }
}

export const notificationsRepository = new NotificationsRepository();
