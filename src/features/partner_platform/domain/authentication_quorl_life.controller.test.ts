import { beforeEach, expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, phoneAt, signedInPhoneAt } from '@/core/testing/demo_session';
import { usePassiveMode } from '@/core/testing/passive_mode';
import { QuorlAuthenticationParams } from '@/models/quorl_authentication_params.model';
import { installPlatform } from '@/platform/platform';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { AuthenticationQuorlLifeController } from './authentication_quorl_life.controller';

const demo = await demoPlatform();
let phone: TestPlatform;
beforeEach(async () => {
  phone = await phoneAt(demo);
});

const open = (userId: string, changes: Partial<QuorlAuthenticationParams> = {}) =>
  new AuthenticationQuorlLifeController(
    new QuorlAuthenticationParams({
      userId,
      userPwd: 'sunflower',
      instanceName: 'Demo',
      language: 'en',
      ...changes,
    }),
  );

/** Whom the next start finds signed in. */
async function restart() {
  phone = phone.restart();
  installPlatform(phone);
  await sessionManager.init();
  return sessionManager.credentials.username;
}

const requests = () => demo.received.map(({ path }) => path.split('/').at(-1));

test('the partner’s person is signed in without a question, under a profile that the phone supports', async () => {
  const controller = open('joost');
  await expect.poll(() => controller.loginSucceeded).toBe(true);
  expect(sessionManager).toMatchObject({ isLoggedIn: true, userProfile: { username: 'joost' } });
  expect(sessionManager.credentials.profile).toBe('USR');

  await controller.leave();
  expect(phone.surroundings.isApplicationClosed).toBe(true);
  expect(await restart()).toBeNull();
});

test.each<[string, Partial<QuorlAuthenticationParams>, string]>([
  ['anna', { instanceName: 'Elsewhere' }, 'Error getting url instance'],
  ['anna', { userPwd: 'tulip' }, 'Error getting credential.'],
  ['paul', {}, 'Error getting profile. Profile is not supported'],
])('%s with %j is refused, and nobody is left signed in: %s', async (userId, changes, reason) => {
  const controller = open(userId, changes);
  await expect.poll(() => controller.viewState).toBe(ViewState.error);
  const log = await phone.logFile.readAll();
  expect(log).toContain(`Error on handleSilentLogin method: ${reason}`);
  expect(log).not.toContain('sunflower');
  expect(requests().includes('Token')).toBe(!changes.instanceName);
  expect(await restart()).toBeNull();
});

test('whoever is signed in stays so when the partner’s login is refused', async () => {
  phone = await signedInPhoneAt(demo, 'marco');
  const controller = open('anna', { userPwd: 'tulip' });
  await expect.poll(() => controller.viewState).toBe(ViewState.error);
  await controller.leave();
  expect(await restart()).toBe('marco');
});

test('what their own application reads in the background is left to the partner’s screen', async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  await usePassiveMode(phone);
  const controller = open('anna');
  await expect.poll(() => controller.loginSucceeded).toBe(true);
  expect(phone.surroundings.backgroundService.isRunning).toBe(false);
});

test('a login that comes while the one before is being signed out is not swept away with it', async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  const first = open('anna');
  await expect.poll(() => first.loginSucceeded).toBe(true);
  demo.faults.add({ path: '*/Unregister', delayMs: 300, times: 1 });
  const leaving = first.leave();
  first.dispose();
  const second = open('anna');
  expect(await leaving).toBe(false);
  await expect.poll(() => second.loginSucceeded).toBe(true);
  expect(sessionManager.credentials.username).toBe('anna');
  expect(phone.surroundings.isApplicationClosed).toBe(false);
});

test.each(['*/Token', '*/Profile'])('leaving before %s has answered signs nobody in', async (path) => {
  demo.faults.add({ path, delayMs: 300, times: 1 });
  const controller = open('anna');
  await expect.poll(requests).toContain(path.slice(2));
  await controller.leave();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(controller.loginSucceeded).toBe(false);
  expect(await restart()).toBeNull();
});
