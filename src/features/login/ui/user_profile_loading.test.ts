import { expect, onTestFinished, test } from 'vitest';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import * as Utils from '@/utils/utils';
import { UserProfileLoadingController } from '../domain/user_profile_loading.controller';
import { openSession } from './user_profile_loading.screen';

const demo = await demoPlatform();

async function open(call: object) {
  sessionManager.openedFromCallPush = true;
  sessionManager.pendingCallMessage = { key: 'videoconference', action: 'starting', ...call };
  const opened: string[] = [];
  rootNavigator.start(async (name) => {
    opened.push(name);
    return { Screen: () => null };
  }, '/user_profile_loading_screen');
  onTestFinished(openSession(new UserProfileLoadingController()));
  onTestFinished(() => sessionManager.logOut());
  return opened;
}
const call = { issuer: { name: 'Marco', username: 'marco' }, idChat: 7 };

test.each([
  ['says who calls', call, '/call_screen'],
  ["can't be read", {}, '/login_screen_gate'],
])('a call that %s leads to the next screen', async (_, caller, next) => {
  await signedInPhoneAt(demo, 'anna');
  await sessionManager.setPinEnabled(true);
  const opened = await open(caller);
  await expect.poll(() => opened.at(-1)).toBe(next);
});

test.each([
  ['a PIN stands before home', { hasPin: true, wasHome: true }, ['/call_screen', '/login_screen_gate']],
  ['a first sign-in is not over', { hasPin: false, wasHome: false }, ['/call_screen', '/login_screen_gate']],
  ['nothing does', { hasPin: false, wasHome: true }, ['/home_screen', '/home_screen']],
])('where %s, a call leads past it, and no further', async (_, { hasPin, wasHome }, [next, afterwards]) => {
  await signedInPhoneAt(demo, 'anna');
  if (hasPin) await sessionManager.setPinEnabled(true);
  if (wasHome) await sessionManager.setFirstTimeLogin();
  const opened = await open(call);
  await expect.poll(() => opened.at(-1)).toBe(next);
  opened.length = 0;
  await Utils.popVideoCallScreen();
  await expect.poll(() => opened).toEqual([afterwards]);
});

test('what opens in place of a call that has opened the application stays: whoever answers in writing sees the chat', async () => {
  await signedInPhoneAt(demo, 'anna');
  await sessionManager.setFirstTimeLogin();
  const opened = await open(call);
  await expect.poll(() => opened.at(-1)).toBe('/home_screen');
  const hasLeft = Utils.popVideoCallScreen();
  void rootNavigator.pushNamed('/contact_screen');
  await hasLeft;
  await expect.poll(() => opened.at(-1)).toBe('/contact_screen');
  expect(rootNavigator.entries).toHaveLength(2);
});
