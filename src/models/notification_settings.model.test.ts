/*
 * Checks that switching one channel leaves the others as they were, and that `all` sets the three
 * together.
 */
import { expect, test } from 'vitest';
import { NotificationSettingsField, NotificationSettingsModel } from './notification_settings.model';

/**
 * The null email and the absent sms both read as false.
 */
const settings = NotificationSettingsModel.fromJson({ email: null, iptv: true });

test.each([
  [NotificationSettingsField.email, true, { sms: false, email: true, iptv: true }],
  [NotificationSettingsField.all, false, { sms: false, email: false, iptv: false }],
])('switching %s to %s', (field, value, expected) => {
  expect(settings.copyWithFlag(field, value).toJson()).toEqual(expected);
});
