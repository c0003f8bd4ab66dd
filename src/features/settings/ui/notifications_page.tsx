import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import { LabelizedToggleWidget } from '@/core/ui/labelized_toggle.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { NotificationSettingsField } from '@/models/notification_settings.model';
import * as Utils from '@/utils/utils';
import { SettingsController } from '../domain/settings.controller';

/** How the person wants to hear of something new. */
export function SettingsNotificationsWidget() {
  const texts = useLocalizations();
  const { notifications } = useRouteController(SettingsController);
  const { notificationSettings: channels, appNotificationsEnabled } = notifications;
  if (notifications.notificationsLoading) return <LoadingIndicator />;
  if (!channels) {
    return (
      <LoadingFailure onRetry={() => void notifications.getNotificationSettings().catch(Utils.logFailure)} />
    );
  }

  async function toggle(field: NotificationSettingsField, value: boolean) {
    if (await notifications.updateNotificationSetting(field, value)) return;
    await Utils.showMessageDialog(texts.text('settingsScreen.notificationError'), MessageType.error);
  }
  const toggling = (field: NotificationSettingsField) => (value: boolean) =>
    void toggle(field, value).catch(Utils.logFailure);

  return (
    <>
      <LabelizedToggleWidget
        label={texts.text('settingsScreen.notificationsActivated')}
        value={appNotificationsEnabled || channels.sms || channels.email || channels.iptv}
        disabled={false}
        onChanged={toggling(NotificationSettingsField.all)}
        isBusy={notifications.beingSaved.has(NotificationSettingsField.all)}
      />
      <LabelizedToggleWidget
        label={texts.text('settingsScreen.appNotifications')}
        value={appNotificationsEnabled}
        disabled={false}
        onChanged={(value) => void notifications.setAppNotifications(value).catch(Utils.logFailure)}
      />
      {notifications.hasToOpenSettingsAlone && (
        <p className="py-12" role="status">
          {texts.text('measurementScreen.openSettingsYourself')}
        </p>
      )}
      <LabelizedToggleWidget
        label={texts.text('settingsScreen.emailNotifications')}
        value={channels.email}
        disabled={false}
        onChanged={toggling(NotificationSettingsField.email)}
        isBusy={notifications.beingSaved.has(NotificationSettingsField.email)}
      />
      <LabelizedToggleWidget
        label={texts.text('settingsScreen.smsNotifications')}
        value={channels.sms}
        disabled={false}
        onChanged={toggling(NotificationSettingsField.sms)}
        isBusy={notifications.beingSaved.has(NotificationSettingsField.sms)}
      />
    </>
  );
}
