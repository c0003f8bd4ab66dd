import { MeasurementDeviceModel } from '@/models/measurement_device.model';
import { installPlatform } from '@/platform/platform';
import { type TestPlatform, testPlatform } from '@/platform/testing/test_platform';
import type { EmulatedDevice } from '../../../simulator/devices/emulated_device';
import { emulatedBluetooth } from '../../../simulator/testing/emulated_bluetooth';
import type { BluetoothDeviceTypeEnum } from '../bluetooth_device_type';
import { BluetoothDeviceExtension } from '../device_extensions';

/** The person's device, as the server describes it. */
export const registered = (remoteId: string, modelName: string) =>
  new MeasurementDeviceModel({
    idDevice: 1,
    mac: remoteId.replaceAll(':', ''),
    serial: '',
    pin: '',
    bltName: '',
    modelName,
    modelDescription: '',
    deviceType: '',
    deviceInterface: 'BLE',
    validationRequired: false,
    deviceIdentifier: '',
    modelImage: '',
    manual: false,
  });

/** A phone with these devices in reach; it is the application's. */
export function phoneNear(...devices: EmulatedDevice[]): TestPlatform {
  const phone = { ...testPlatform(), bluetooth: emulatedBluetooth(...devices).bluetooth };
  installPlatform(phone);
  return phone;
}

/**
 * Starts the driver that belongs to the model, and collects what it delivers: `[{ SYS: '120', DIAS: '80' }]`.
 * A phone that does not keep its readings may be killed before they are on its disk.
 */
export function startDriver(
  { remoteId, name, rssi }: EmulatedDevice,
  modelName: BluetoothDeviceTypeEnum,
  { keeps = true } = {},
) {
  const driver = BluetoothDeviceExtension.toGenericDevice(
    { remoteId, name },
    rssi,
    registered(remoteId, modelName),
  );
  if (!driver) throw new Error(`${modelName} has no driver`);
  const readings: Record<string, string>[] = [];
  driver.measurementStream.listen((reading) => {
    const { dataType, data } = reading;
    const values = dataType.map((code, index) => [code, data[index]]);
    readings.push(values.length > 0 ? Object.fromEntries(values) : { marker: data[0] });
    if (keeps) driver.confirm(reading);
  });
  const start = driver.startMeasuring();
  return { driver, readings, start };
}
