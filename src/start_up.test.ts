import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ConfigHolder } from './core/configuration/config_holder';
import { sessionManager } from './core/session/session_manager';
import { installPlatform } from './platform/platform';
import { type Launch, type TestPlatform, testPlatform } from './platform/testing/test_platform';
import { initializeApp } from './start_up';

let phone: TestPlatform;

// Node has no page whose errors could be heard.
beforeAll(() => void vi.stubGlobal('addEventListener', () => {}));
beforeEach(() => {
  phone = testPlatform();
  phone.surroundings.permissions.notifications = 'granted';
  sessionManager.openedFromCallPush = false;
});

async function start(launch: Launch = {}) {
  phone = phone.restart(launch);
  installPlatform(phone);
  await initializeApp();
}

const message = JSON.stringify({
  key: 'videoconference',
  action: 'starting',
  date: new Date().toISOString(),
});
const payload = JSON.stringify({ message });

test.each<[string, Launch, boolean]>([
  ['the push message of a call', { push: { data: { message } } }, true],
  ['the notification of a call', { tap: { id: 0, payload } }, true],
  ['the notification of the background service', { tap: { id: 888, payload } }, false],
  ['a notification that carries nothing', { tap: { id: 0, payload: null } }, false],
  ['a notification that cannot be read', { tap: { id: 0, payload: 'Hello' } }, false],
])(
  '%s starts the application: a call waits before the first screen opens: %s',
  async (_, launch, isWaiting) => {
    await phone.secureStorage.write('credentialsRefreshToken', 'refresh');
    await start(launch);
    expect(sessionManager.openedFromCallPush).toBe(isWaiting);
  },
);

test('a push service that gives no address, or takes for ever, holds nobody up', async () => {
  const { restart } = phone;
  await phone.secureStorage.write('credentialsRefreshToken', 'refresh');
  for (const getToken of [
    () => new Promise<never>(() => {}),
    () => Promise.reject(new Error('No service')),
  ]) {
    phone.restart = (launch) => Object.assign(restart(launch), { push: { ...phone.push, getToken } });
    await start();
  }
  await expect.poll(() => phone.logFile.readAll()).toContain('No service');
});

test('an exercise that was being recorded ends with its session, also when home has not opened since the start', async () => {
  phone.googleFit.isAccessible = true;
  await phone.secureStorage.write('credentialsRefreshToken', 'refresh');
  await phone.preferences.set('activityInProgressKey', 'HIKING');
  await start();
  phone.googleFit.liveActivity = { kind: 'HIKING', startedAt: Date.now() };
  await sessionManager.logOut({ isForced: true });
  expect(phone.googleFit.liveActivity).toBeNull();
});

test('an unknown build flavour leaves the choice of a server open', async () => {
  phone.surroundings.flavor = 'staging';
  await start();
  expect(ConfigHolder.apiUrl).toBe('');
  expect((await phone.logFile.readAll()).match(/Unauthorized flavor: staging/g)).not.toBeNull();
});
