import { expect, test } from 'vitest';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { SessionState, sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { StartGateController } from './start_gate.controller';

const demo = await demoPlatform();

async function storedSession() {
  const phone = await signedInPhoneAt(demo, 'anna');
  connectivityManager.init();
  await sessionManager.setFirstTimeLogin();
  return phone;
}

test.each([
  ['accepted', {}, '/home_screen'],
  ['out of reach', { drop: 'before' as const }, '/home_screen'],
  ['refused by the server', { status: 500 }, '/terms_of_use_screen'],
])('with terms that are %s a stored session leads on', async (_, fault, next) => {
  await storedSession();
  demo.faults.add({ path: '*/Consent', times: 1, ...fault });
  expect(await new StartGateController().next()).toBe(next);
});

test('a session that ends while the terms are asked for leads to the login, and nobody asks on', async () => {
  const phone = await storedSession();
  demo.expireTokens();
  demo.refuseRefresh();
  expect(await new StartGateController().next()).toBe('/login_screen');
  await expect.poll(() => sessionManager.sessionState).toBe(SessionState.loggedOut);
  const asked = demo.received.length;
  phone.setNetwork('none');
  phone.setNetwork('wifi');
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(demo.received.slice(asked)).toEqual([]);
});
