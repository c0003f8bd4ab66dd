import { afterEach, beforeEach, expect, test } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { UserRepository } from '@/features/account/data/user.repository';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { WebRTCController } from './webrtc.controller';

const demo = await demoPlatform();
let phone: TestPlatform;
let controller: WebRTCController;
beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  connectivityManager.init();
  sessionManager.logIn();
  sessionManager.userProfile = null;
  controller = new WebRTCController();
  controller.connectToSignalingServer();
});
afterEach(() => controller.dispose());

const showProfile = async () =>
  sessionManager.updateUserProfile((await new UserRepository().getUserProfileByUsername('anna'))!);
const canBeReached = () => demo.signal('anna', { action: 'hangedup' }) === 1;

test('the server reaches the person as soon as their profile is known, and again after a break', async () => {
  await expect
    .poll(() => demo.frames)
    .toMatchObject([{ user: null, frame: { key: 'hb', issuer: { username: 'anna' } } }]);
  expect(canBeReached()).toBe(false);
  await showProfile();
  await expect.poll(canBeReached).toBe(true);
  expect(demo.frames.at(-1)?.frame).toMatchObject({
    authentication: { name: 'Anna Lindqvist', role: 'USR' },
  });

  phone.setNetwork('none');
  await expect.poll(canBeReached).toBe(false);
  phone.setNetwork('mobile');
  await expect.poll(canBeReached).toBe(true);
});

test('the server is reached at an address that ends with a slash too', async () => {
  await ConfigHolder.updateApiUrl(`${demo.url}/`, { withVerification: false });
  controller.connectToSignalingServer();
  await showProfile();
  await expect.poll(canBeReached).toBe(true);
});

test('an expired token is renewed before it is shown', async () => {
  demo.expireTokens();
  await sessionManager.setExpirationTime(-1);
  await showProfile();
  await expect.poll(canBeReached).toBe(true);
  expect(demo.frames.filter(({ refusal }) => refusal)).toEqual([]);
});

test('after a logout nothing connects by itself', async () => {
  await showProfile();
  await expect.poll(canBeReached).toBe(true);
  await sessionManager.logOut();
  await expect.poll(canBeReached).toBe(false);
  phone.setNetwork('none');
  phone.setNetwork('wifi');
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(canBeReached()).toBe(false);
});
