import type { LocalNotification, NotificationTap } from '@/platform/notifications/local_notifications';
import type { PushMessage } from '@/platform/push/push_messaging';

export interface ShownNotification {
  /** The phone's own number of it; `id` is the application's. */
  number: number;
  title: string;
  body: string | null;
  /** Absent for a push message's own notification. */
  local?: LocalNotification;
  push?: PushMessage;
}

/** The notifications that the phone shows, the newest first. */
export class NotificationShade {
  shown: readonly ShownNotification[] = [];
  private count = 0;

  addLocal(local: LocalNotification) {
    this.remove(local.id);
    this.add({ title: local.title, body: local.body, local });
  }

  /** The phone itself shows the notification of a push message that has one. */
  addPush(push: PushMessage) {
    if (!push.notification) return;
    const { title = 'Kelvora', body = null } = push.notification;
    this.add({ title, body, push });
  }

  /** What the application can know of them. */
  get standing() {
    return this.shown.map(({ number, local, push }) => ({
      number,
      id: local?.id ?? null,
      payload: local?.payload ?? JSON.stringify(push?.data),
    }));
  }

  /** Takes it off the shade and answers it. */
  take(number: number): ShownNotification {
    const notification = this.shown.find((other) => other.number === number);
    if (!notification) throw new Error(`The phone shows no notification ${number}`);
    this.shown = this.shown.filter((other) => other !== notification);
    return notification;
  }

  /** The application itself takes it off. */
  remove(id: number) {
    this.shown = this.shown.filter(({ local }) => local?.id !== id);
  }

  /** What stands for something that goes on stays. */
  swipe(number: number) {
    this.shown = this.shown.filter((other) => other.number !== number || other.local?.isOngoing);
  }

  private add(notification: Omit<ShownNotification, 'number'>) {
    this.count += 1;
    this.shown = [{ ...notification, number: this.count }, ...this.shown];
  }
}

export const tapOf = (local: LocalNotification): NotificationTap => ({
  id: local.id,
  payload: local.payload,
});
