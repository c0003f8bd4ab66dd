import { ConfigHolder } from '@/core/configuration/config_holder';
import { ChangeNotifier } from '@/core/domain/change_notifier';
import { type RememberedPerson, rememberPerson } from '@/core/session/remember_person';
import {
  NotificationSettingsField,
  type NotificationSettingsModel,
} from '@/models/notification_settings.model';
import type { PermissionStatus } from '@/platform/permissions/permissions';
import { platform } from '@/platform/platform';
import { notificationsRepository } from '@/repositories/notifications.repository';

/** Older phones don't ask: what an application may show is switched in their settings only. */
const firstAndroidThatAsks = 13;

/** How the person hears of something new: by the server's messages, and by what the phone may show. */
export class NotificationChoices extends ChangeNotifier {
  /** The ways in which the server reaches the person; null when they couldn't be read. */
  notificationSettings: NotificationSettingsModel | null = null;
  notificationsLoading = true;
  appNotificationsEnabled = false;
  /** The phone doesn't let the application open its settings: the person has to find them. */
  hasToOpenSettingsAlone = false;
  /** What the person has switched, and the server has not answered yet. */
  readonly beingSaved = new Set<NotificationSettingsField>();
  private notificationStatus: PermissionStatus = 'denied';
  private notificationUpdate: Promise<unknown> = Promise.resolve();

  async getNotificationSettings() {
    this.notificationSettings = await notificationsRepository.getNotificationsSettings();
    this.hasToOpenSettingsAlone = false;
    await this.readNotificationStatus();
    this.notificationsLoading = false;
    this.notifyListeners();
  }

  /** Whether the server has accepted the change. It gets all settings each time: one change waits for another. */
  updateNotificationSetting(field: NotificationSettingsField, value: boolean): Promise<boolean> {
    const person = rememberPerson();
    this.beingSaved.add(field);
    this.notifyListeners();
    const isAccepted = this.notificationUpdate
      .then(() => this.sendNotificationSetting(field, value, person))
      .finally(() => {
        this.beingSaved.delete(field);
        this.notifyListeners();
      });
    this.notificationUpdate = isAccepted.catch(() => {});
    return isAccepted;
  }

  private async sendNotificationSetting(
    field: NotificationSettingsField,
    value: boolean,
    person: RememberedPerson,
  ) {
    const changed = this.notificationSettings!.copyWithFlag(field, value);
    if (field === NotificationSettingsField.all) await this.setAppNotifications(value);
    // Whoever is there by now has settings of their own.
    if (!person.isSignedIn()) return false;
    const isAccepted = await notificationsRepository.setNotificationsSettings(changed);
    // The server may have taken it, and only its answer was lost.
    const kept = isAccepted ? changed : await notificationsRepository.getNotificationsSettings();
    if (kept) this.notificationSettings = kept;
    return changed.equals(kept);
  }

  async setAppNotifications(value: boolean) {
    await this.requestNotificationPermission(value);
    this.notifyListeners();
  }

  /** The phone asks its owner, or opens its settings where only they can change it. */
  private async requestNotificationPermission(value: boolean) {
    const { permissions } = platform;
    const { releaseVersion } = ConfigHolder;
    const isAsked = value && this.notificationStatus !== 'permanentlyDenied';
    const areSettingsOpen =
      (!isAsked || releaseVersion < firstAndroidThatAsks) && (await permissions.openSettings());
    if (isAsked && !areSettingsOpen) await permissions.request('notifications');
    await this.readNotificationStatus();
    this.hasToOpenSettingsAlone = !areSettingsOpen && this.appNotificationsEnabled !== value;
  }

  private async readNotificationStatus() {
    this.notificationStatus = await platform.permissions.check('notifications');
    this.appNotificationsEnabled = this.notificationStatus === 'granted';
  }
}
