import { beforeEach, expect, test } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, obtainCredentials, phoneAt } from '@/core/testing/demo_session';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import { dioClient } from '@/network/dio_client';
import { installPlatform } from '@/platform/platform';
import type { TestPlatform } from '@/platform/testing/test_platform';

const devicePath = '/rest/WsDataManager/Device';

const server = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await phoneAt(server);
});

/** Nothing but the phone's stores remains, and there is no network. */
async function restartOffline() {
  phone = phone.restart();
  installPlatform(phone);
  dioClient.reload();
  await ConfigHolder.initialize();
  await sessionManager.init();
  phone.setNetwork('none');
}

const devicesOf = (username: string) => getIt(MeasurementsRepository).getMeasurementDevices({ username });
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));

test('a patient’s devices are known after a start without a network, whatever the age', async () => {
  await obtainCredentials('anna');
  const devices = await devicesOf('anna');
  await settled();
  await restartOffline();
  expect(await devicesOf('anna')).toEqual(devices);

  phone.setNetwork('wifi');
  server.faults.add({ path: devicePath, status: 403, times: 1 });
  expect(await devicesOf('anna')).toBeNull();
  server.faults.add({ path: devicePath, status: 503, times: 1 });
  expect(await devicesOf('anna')).toEqual(devices);
});

test('nothing of it is left for anybody else, nor kept for a carer', async () => {
  await obtainCredentials('anna');
  await devicesOf('anna');
  // The answer comes when its person has signed out.
  server.faults.add({ path: devicePath, delayMs: 100, times: 1 });
  const late = devicesOf('anna');
  await sessionManager.logOut({ isForced: true });
  await late;
  await settled();
  await obtainCredentials('anna');
  phone.setNetwork('none');
  expect(await devicesOf('anna')).toBeNull();

  phone.setNetwork('wifi');
  await obtainCredentials('sofia');
  for (const [profile, institution] of [['FCT', 12] as const, ['USR', 15] as const]) {
    phone.setNetwork('wifi');
    await sessionManager.switchProfile(profile, institution);
    await devicesOf('sofia');
    await settled();
    await restartOffline();
    expect((await devicesOf('sofia')) !== null).toBe(profile === 'USR');
  }
  await sessionManager.switchProfile('FCT', 12);
  expect(await devicesOf('sofia')).toBeNull();
});
