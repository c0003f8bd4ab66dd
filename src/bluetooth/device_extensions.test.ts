import { afterEach, expect, test, vi } from 'vitest';
import { BluetoothDeviceExtension, GenericDeviceExtension } from './device_extensions';
import type { GenericDeviceModel } from './generic_device.model';
import { registered } from './testing/measuring_run';

afterEach(() => void vi.useRealTimers());

test.each([
  ['A4:C1:38:00:00:01', 'FORA_IR20', true],
  ['a4:c1:38:00:00:01', 'FORA_IR20', false],
  ['A4:C1:38:00:00:02', 'FORA_IR20', false],
  ['A4:C1:38:00:00:01', 'FORA_IR20 ', false],
  ['A4:C1:38:00:00:01', 'fora_ir20', false],
])('%s as a registered %j has a driver: %s', (remoteId, modelName, hasDriver) => {
  const device = registered('A4:C1:38:00:00:01', modelName);
  const driver = BluetoothDeviceExtension.toGenericDevice({ remoteId, name: 'IR20' }, -60, device);
  expect(driver !== null).toBe(hasDriver);
});

test.each([
  ['10:00', '11:59', 120, true],
  ['10:00', '12:00', 120, false],
  ['10:00', '10:00', 0, false],
  ['10:00', '08:00', 0, false],
  ['10:00', '08:00', 120, false],
  [null, '10:00', 120, false],
])('read at %s, at %s a device with a pause of %i minutes is left alone: %s', (read, now, pause, isLeft) => {
  vi.useFakeTimers({ now: new Date(`2026-03-07T${now}`) });
  const driver = { device: { remoteId: 'A' }, passiveModeCoolDown: pause } as GenericDeviceModel;
  const lastReadTimes = new Map(read ? [['A', new Date(`2026-03-07T${read}`)]] : []);
  expect(GenericDeviceExtension.waitForConnection(driver, lastReadTimes)).toBe(isLeft);
});
