import { expect, test } from 'vitest';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { UserProfileLoadingController } from '../domain/user_profile_loading.controller';
import { openSession } from './user_profile_loading.screen';

const demo = await demoPlatform();

test.each([
  ['says who calls', { issuer: { name: 'Marco', username: 'marco' }, idChat: 7 }, '/call_screen'],
  ["can't be read", {}, '/login_screen_gate'],
])('a call that %s leads to the next screen', async (_, caller, next) => {
  await signedInPhoneAt(demo, 'anna');
  await sessionManager.setPinEnabled(true);
  sessionManager.openedFromCallPush = true;
  sessionManager.pendingCallMessage = { key: 'videoconference', action: 'starting', ...caller };
  const opened: string[] = [];
  rootNavigator.start(async (name) => {
    opened.push(name);
    return { Screen: () => null };
  }, '/user_profile_loading_screen');

  const stop = openSession(new UserProfileLoadingController());
  await expect.poll(() => opened.at(-1)).toBe(next);
  stop();
  await sessionManager.logOut();
});
