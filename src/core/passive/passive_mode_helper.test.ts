import { beforeEach, expect, test, vi } from 'vitest';
import type { Permission } from '@/platform/permissions/permissions';
import type { TestPlatform } from '@/platform/testing/test_platform';
import * as Utils from '@/utils/logging';
import { emulatedBluetooth } from '../../../simulator/testing/emulated_bluetooth';
import { ConfigHolder } from '../configuration/config_holder';
import { connectivityManager } from '../connectivity/connectivity_manager';
import { sessionManager } from '../session/session_manager';
import { demoPlatform, signedInPhoneAt } from '../testing/demo_session';
import { PassiveModeHelper } from './passive_mode_helper';

const demo = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  phone.bluetooth = emulatedBluetooth().bluetooth;
  connectivityManager.init();
});

const startsOnBoot = () => phone.surroundings.backgroundService.configuration?.startsOnBoot;

test.each<[string, Permission[]]>([
  ['11', ['bluetooth', 'location', 'locationAlways', 'ignoreBatteryOptimizations']],
  ['12', ['bluetooth', 'ignoreBatteryOptimizations']],
])(
  'on Android %s the person is asked for what measuring in the background needs there',
  async (release, needed) => {
    phone.surroundings.device = { 'version.release': release };
    await ConfigHolder.setReleaseVersion();
    expect(await PassiveModeHelper.requestPassiveModePermission({ onlyCheck: true })).toBe('bluetoothDenied');
    expect(await PassiveModeHelper.setPassiveMode()).toBeNull();
    expect(Object.keys(phone.surroundings.permissions)).toEqual(needed);
  },
);

test('a phone starts the service by itself only where its person has started it, and while they want it', async () => {
  await sessionManager.setPassiveMode(true);
  await PassiveModeHelper.initialize();
  expect(startsOnBoot()).toBe(false);
  await PassiveModeHelper.setPassiveMode();
  await PassiveModeHelper.initialize();
  expect(startsOnBoot()).toBe(true);
  await sessionManager.setPassiveMode(false);
  await PassiveModeHelper.initialize();
  expect(startsOnBoot()).toBe(false);
});

test('whoever signs out is not measured any more while the server takes its time', async () => {
  await PassiveModeHelper.initialize();
  await PassiveModeHelper.setPassiveMode();
  const stop = sessionManager.onLogOut(async () => {
    await expect.poll(() => phone.surroundings.backgroundService.isRunning).toBe(false);
    expect(phone.preferences.get('loginStateKey')).toBe(true);
  });
  const failures = vi.spyOn(Utils, 'logFailure');
  await phone.preferences.set('loginStateKey', true);
  await sessionManager.logOut();
  stop();
  expect(failures).not.toHaveBeenCalled();
});

test('a service that still runs makes way for the new one', async () => {
  await PassiveModeHelper.setPassiveMode();
  const requestStop = vi.spyOn(phone.backgroundService, 'requestStop');
  expect(await PassiveModeHelper.setPassiveMode()).toBeNull();
  expect(requestStop).toHaveBeenCalledTimes(1);
  expect(await PassiveModeHelper.isRunning).toBe(true);
});
