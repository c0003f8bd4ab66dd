import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { installPlatform } from '@/platform/platform';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from './local_authentication.controller';

const { biometric, pattern, pin } = LoginMethodEnum;

const demo = await demoPlatform();
let phone: TestPlatform;
let controller: LocalAuthenticationController;
beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  controller = new LocalAuthenticationController();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
});
afterEach(() => {
  vi.useRealTimers();
  controller.dispose();
});

const type = (digits: string) => {
  for (const digit of digits) controller.setCurrentPinDigit(digit);
};

async function judged(check: Promise<void>) {
  await vi.runAllTimersAsync();
  await check;
}

async function setPin(digits: string) {
  for (let entry = 1; entry <= 2; entry += 1) {
    type(digits);
    await judged(controller.verifyPinDigit());
  }
  await controller.enableMethod(pin);
  controller.resetPinState();
}

/** What a later start of the application finds. */
async function restart() {
  controller.dispose();
  phone = phone.restart();
  installPlatform(phone);
  await sessionManager.init();
  controller = new LocalAuthenticationController();
}

test('a PIN that was typed twice opens the application at the next start, and no other does', async () => {
  await setPin('2580');
  await restart();
  expect(controller.fastLoginMethod.selected).toBe(pin);

  type('2581');
  await judged(controller.verifyStoredPinDigit());
  expect(controller).toMatchObject({ pinSuccess: false, pinError: true, pinIndex: 0 });
  type('2580');
  await judged(controller.verifyStoredPinDigit());
  expect(controller).toMatchObject({ pinSuccess: true, pinError: false });
  expect(await phone.logFile.readAll()).not.toContain('2580');
});

test('a second entry that differs is asked for again, until the person starts over', async () => {
  type('1111');
  await judged(controller.verifyPinDigit());
  type('1112');
  await judged(controller.verifyPinDigit());
  expect(controller).toMatchObject({ pinError: true, pinConfirmStage: true, pin: '1111' });
  controller.resetPinState();
  expect(controller).toMatchObject({ pinError: false, pinConfirmStage: false, pin: null });
});

test('the four typed digits are judged, whatever is pressed meanwhile', async () => {
  type('2580');
  const check = controller.verifyPinDigit();
  controller.clearCurrentPin();
  controller.setCurrentPinDigit('9');
  await judged(check);
  expect(controller.pin).toBe('2580');
});

test('who leaves while the PIN is judged finds nothing of it later', async () => {
  type('2580');
  const check = controller.verifyPinDigit();
  controller.resetPinState();
  await judged(check);
  expect(controller).toMatchObject({ pin: null, pinConfirmStage: false });
});

test('one method at most is on, and each keeps its own secret', async () => {
  await setPin('2580');
  controller.setConfirmPattern([0, 4, 8]);
  expect(controller.checkPattern([0, 4, 8, 5])).toBe(false);
  expect(controller.checkPattern([0, 4, 8])).toBe(true);
  await controller.enableMethod(pattern);
  await restart();
  expect(controller.fastLoginMethod).toMatchObject({ biometric: false, pattern: true, pin: false });
  expect(await phone.secureStorage.read('pin')).toBe('2580');
  expect(controller.checkStoredPattern([0, 4])).toBe(false);
  expect(controller.checkStoredPattern([0, 4, 8])).toBe(true);

  await controller.toggleStoredMethod(pattern);
  expect(sessionManager.hasFastLogin).toBe(false);
  expect(await phone.secureStorage.read('pattern')).toBe('');
});

test('a phone that gives out while a PIN is stored never asks for one that is not there', async () => {
  phone.secureStorage.write = () => Promise.reject(new Error('The disk is full'));
  type('2580');
  await judged(controller.verifyPinDigit());
  expect(await controller.enableMethod(pin)).toBe(false);
  expect(controller).toMatchObject({ viewState: ViewState.error, pinIndex: 0, pin: null });
  await restart();
  expect(controller.fastLoginMethod.selected).toBeUndefined();
});

test.each([
  ['recognises its user', async () => true, true, ViewState.idle],
  ['does not recognise its user', async () => false, false, ViewState.error],
  ['has no working sensor', () => Promise.reject(new Error('no sensor')), false, ViewState.error],
])('a phone that %s', async (_, authenticate, isRecognised, viewState) => {
  phone.biometrics.authenticate = authenticate;
  expect(await controller.confirmBiometrics('Show that it is you')).toBe(isRecognised);
  expect(controller.viewState).toBe(viewState);
});

test.each([
  [['strong', 'fingerprint'], false, true],
  [['strong', 'weak'], true, true],
  [['face'], true, false],
  [[], false, false],
] as const)('with %j set up, biometrics are offered: %s', async (kinds, isOffered, isFingerprint) => {
  phone.surroundings.biometrics.kinds = [...kinds];
  await controller.getAvailableAuthMethods();
  expect(controller.isBiometricsAvailable).toBe(isOffered);
  expect(controller.isFingerprintAvailable).toBe(isFingerprint);
});

test('a choice that was not confirmed is forgotten, and a logout leaves no method', async () => {
  await controller.toggleStoredMethod(biometric, { value: true });
  controller.toggleFastLoginMethod(pin);
  controller.toggleFastLoginMethod(pattern);
  expect(controller.fastLoginMethod.selected).toBe(pattern);
  controller.toggleFastLoginMethod(pattern);
  expect(controller.fastLoginMethod.selected).toBeUndefined();
  controller.forgetChoice();
  expect(controller.fastLoginMethod.selected).toBe(biometric);
  await sessionManager.logOut();
  expect(controller.fastLoginMethod.selected).toBeUndefined();
  expect(sessionManager.hasFastLogin).toBe(false);
});
