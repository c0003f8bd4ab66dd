import { beforeEach, expect, test } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { WearOsErrorType } from '../data/wear_os_error_type.enum';
import { WearOsSyncController } from './wear_os_sync.controller';

const demo = await demoPlatform();
let phone: TestPlatform;
let controller: WearOsSyncController;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  controller = new WearOsSyncController();
});

test('after two hand-offs the watch holds only the second session', async () => {
  await controller.synchronizeWearOS();
  const refreshToken = 'a newer one';
  sessionManager.credentials = sessionManager.credentials.copyWith({ refreshToken });
  await controller.synchronizeWearOS();
  expect(controller).toMatchObject({ result: true, errorType: null });
  expect(phone.watch.items).toEqual([
    {
      path: '/auth_token_to_the_wearos',
      data: { username: 'anna', refreshToken, instanceUrl: demo.url },
      isUrgent: true,
    },
  ]);
});

test.each<[string, () => void, WearOsErrorType]>([
  [
    'a phone that no watch belongs to',
    () => Object.assign(phone.watch, { isPaired: false }),
    WearOsErrorType.unsupported,
  ],
  [
    'a phone that fails',
    () => {
      phone.watch.configure = () => Promise.reject(new Error('The service is missing'));
    },
    WearOsErrorType.unsupported,
  ],
  [
    'a watch that stores nothing',
    () => {
      phone.watch.putDataItem = async () => null as never;
    },
    WearOsErrorType.unknown,
  ],
  [
    'a session without a token to hand over',
    () => {
      sessionManager.credentials = sessionManager.credentials.copyWith({ refreshToken: null });
    },
    WearOsErrorType.unknown,
  ],
])('%s is told once', async (_, arrange, errorType) => {
  arrange();
  await controller.synchronizeWearOS();
  expect(controller).toMatchObject({ result: false, errorType });
  controller.resetError();
  expect(controller).toMatchObject({ result: null, errorType: null });
});
