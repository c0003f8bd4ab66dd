import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { AppImage } from '@/core/ui/app_image';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { NextPage } from '@/core/ui/next_page';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import * as Utils from '@/utils/utils';
import { NotificationController } from '../domain/notification.controller';
import { NotificationRow } from './notification_row';

/** What the platform has told the signed-in person. */
export function NotificationTab() {
  const controller = useController(getIt(NotificationController));
  if (controller.viewState === ViewState.busy) return <LoadingIndicator />;
  const refresh = () => void controller.getNotifications().catch(Utils.logFailure);
  return (
    <PullToRefresh onRefresh={refresh}>
      {controller.viewState === ViewState.error ? (
        <LoadingFailure onRetry={refresh} />
      ) : controller.hasNotifications ? (
        <Notifications controller={controller} />
      ) : (
        <NoNotifications />
      )}
    </PullToRefresh>
  );
}

function Notifications({ controller }: { controller: NotificationController }) {
  return (
    <>
      <ul>
        {controller.notifications.map((notification, index) => (
          <NotificationRow
            key={notification.idNotification ?? index}
            notification={notification}
            onSeen={() => void controller.setNotificationViewed(notification).catch(Utils.logFailure)}
          />
        ))}
      </ul>
      <NextPage controller={controller} />
    </>
  );
}

function NoNotifications() {
  const texts = useLocalizations();
  return (
    <div className="flex flex-col items-center gap-12 px-20 pt-32 text-center">
      <span className="grid size-250 place-items-center rounded-250 bg-main-blue/15 text-main-blue/60">
        <AppImage asset="assets/images/no-notifications.svg" className="size-120" />
      </span>
      <h2 className="pt-12 text-18">{texts.text('notificationTab.noNotifications')}</h2>
      <p className="text-16">{texts.text('notificationTab.noNotificationsLong')}</p>
    </div>
  );
}
