import { expect, test } from 'vitest';
import { BluetoothDeviceExtension } from './device_extensions';
import { registered } from './testing/measuring_run';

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
