import type { TextKey } from '@/core/localization/text_key';
import { translator } from '@/core/localization/translator';
import { isDaytime } from '@/core/passive/collection_hours';
import {
  passiveModeEndId,
  passiveModeNotification,
  passiveModeRefusedId,
} from '@/core/passive/passive_mode_helper';
import type { LocalNotification } from '@/platform/notifications/local_notifications';
import { platform } from '@/platform/platform';

/** What the service tells, each by the name of its text; the last one takes away what was told before. */
export enum NotificationTypeEnum {
  measurementSent = 'measurementSent',
  lowBattery = 'lowBattery',
  noConnection = 'noConnection',
  bleNotAvailable = 'bluetoothNotAvailable',
  lctNotAvailable = 'locationNotAvailable',
  defaultMessage = 'defaultMessage',
}

const textOf = (type: NotificationTypeEnum) =>
  type === NotificationTypeEnum.defaultMessage ? null : translator.text(`notifications.passiveMode.${type}`);

/** Tells what happened last, in place of what was told before. */
export class NotificationServiceHelper {
  private last: NotificationTypeEnum | null = null;

  /** A state is told once, every measurement that was sent each time. */
  async showNotification(type: NotificationTypeEnum) {
    if (type === this.last && type !== NotificationTypeEnum.measurementSent) return;
    this.last = type;
    const importance = type === NotificationTypeEnum.defaultMessage ? 'minimal' : 'high';
    await this.show({ body: textOf(type), importance });
  }

  /** Why the service ends. It stays, while the notification that stands for the service goes. */
  tellEnd(reason: TextKey) {
    return this.tellApart(passiveModeEndId, reason);
  }

  /** It stays beside what is told after it: the person may have to help. */
  tellRefused() {
    return this.tellApart(passiveModeRefusedId, 'notifications.passiveMode.measurementRefused');
  }

  private tellApart(id: number, text: TextKey) {
    return this.show({ id, body: translator.text(text), importance: 'high', isOngoing: false });
  }

  /** It is no longer true, if it is still what stands there. */
  async takeBack(type: NotificationTypeEnum) {
    if (type === this.last) await this.showNotification(NotificationTypeEnum.defaultMessage);
  }

  /** A band is read at night too: nobody is woken by what it tells. */
  private async show(notice: Partial<LocalNotification>) {
    const { notifications } = platform;
    if (!(await notifications.areEnabled())) return;
    await notifications.show({ ...passiveModeNotification, hasSound: isDaytime(), ...notice });
  }
}

export const passiveModeNotices = new NotificationServiceHelper();
