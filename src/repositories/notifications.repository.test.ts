import { beforeEach, expect, test } from 'vitest';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { notificationsRepository } from './notifications.repository';

const demo = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
});

test('a notification that was looked at is marked as seen', async () => {
  const [newest] = (await notificationsRepository.getNotificationsByPage(1, 'anna'))!;
  expect(newest).toMatchObject({ watched: false, isAlert: true });
  expect(await notificationsRepository.setNotificationViewed(newest.idNotification!)).toBe(true);
  const [again] = (await notificationsRepository.getNotificationsByPage(1, 'anna'))!;
  expect(again.watched).toBe(true);
  expect(await notificationsRepository.getNotificationsByPage(9, 'anna')).toEqual([]);
  expect(await notificationsRepository.getNotificationsByPage(1, 'marco')).toBeNull();
});

test('a phone is registered for push messages until it is taken off, and its token stays out of the log', async () => {
  expect(await notificationsRepository.registerFcmToken('phone-token')).toBe(true);
  expect(demo.data.pushTokens.get('phone-token')).toBe('anna');
  expect(await notificationsRepository.unregisterFcmToken('phone-token')).toBe(true);
  expect(await notificationsRepository.unregisterFcmToken('phone-token')).toBe(false);
  expect(demo.data.pushTokens.size).toBe(0);
  expect(await phone.logFile.readAll()).not.toContain('phone-token');
});

test('the channels are kept as chosen', async () => {
  expect(
    await notificationsRepository.setNotificationsSettings({ email: false, iptv: false, sms: true }),
  ).toBe(true);
  expect(await notificationsRepository.getNotificationsSettings()).toMatchObject({
    email: false,
    iptv: false,
    sms: true,
  });
});
