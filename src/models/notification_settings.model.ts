/*
 * Keeps three switches, each false when absent or null, and changes them only by making a copy.
 */
import { flag, record, withDefault } from './record';

export enum NotificationSettingsField {
  sms = 'sms',
  email = 'email',
  iptv = 'iptv',
  all = 'all',
}

/** The channels by which the platform notifies the user. */
export class NotificationSettingsModel extends record({
  sms: withDefault(flag, false),
  email: withDefault(flag, false),
  iptv: withDefault(flag, false),
}) {
  copyWithFlag(field: NotificationSettingsField, value: boolean) {
    // `all` is no field of the record: passed to copyWith as a key, it would be ignored and change
    // nothing.
    if (field === NotificationSettingsField.all)
      return this.copyWith({ sms: value, email: value, iptv: value });
    return this.copyWith({ [field]: value });
  }
}
