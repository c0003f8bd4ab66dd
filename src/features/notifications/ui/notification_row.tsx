import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { useWhenVisible } from '@/core/ui/use_when_visible';
import type { NotificationModel } from '@/models/notification.model';
import { getNotificationAge } from './notification_age';

interface NotificationRowProps {
  notification: NotificationModel;
  /** Called whenever it comes into view. */
  onSeen: () => void;
}

export function NotificationRow({ notification, onSeen }: NotificationRowProps) {
  const texts = useLocalizations();
  const { isAlert, watched, message, date } = notification;
  const row = useWhenVisible<HTMLLIElement>(onSeen);
  return (
    <li
      ref={row}
      className={`flex flex-col gap-4 border-main-blue/15 border-b px-20 py-12 ${watched ? '' : 'bg-main-blue/5'}`}
    >
      <div className="flex items-center gap-8">
        <span
          className={`relative grid size-32 shrink-0 place-items-center rounded-32 ${isAlert ? 'bg-error-red/15 text-error-red/75' : 'bg-main-blue/15 text-main-blue'}`}
        >
          <AppImage
            asset={isAlert ? 'assets/images/health.svg' : 'assets/images/notifications.svg'}
            className="size-24"
          />
          {!watched && <span className="absolute top-0 right-0 size-8 rounded-8 bg-error-red" />}
        </span>
        <b className="grow">
          {texts.text(`notificationTab.${isAlert ? 'alert' : 'notification'}`)}
          {!watched && <span className="sr-only">, {texts.text('notificationTab.unseen')}</span>}
        </b>
        <span className="text-13 text-dark-blue/75">{getNotificationAge(date, texts)}</span>
      </div>
      <p className="pl-40 text-15">{message}</p>
    </li>
  );
}
