import { flag, integer, optional, record, text } from './record';

const alertTypes = ['HLT', 'MEASUREMENT_NOT_EXECUTED'];

/** Something that the platform tells the user. */
export class NotificationModel extends record({
  idNotification: optional(integer),
  message: optional(text),
  /** Kind code. */
  type: optional(text),
  /** ISO 8601. */
  date: optional(text),
  watched: optional(flag),
}) {
  get isAlert() {
    return alertTypes.includes(this.type ?? '');
  }
}
