import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { MeasurementDeviceModel } from '@/models/measurement_device.model';
import { installPlatform } from '@/platform/platform';
import { type TestPlatform, testPlatform } from '@/platform/testing/test_platform';
import type { EmulatedDevice } from '../../../simulator/devices/emulated_device';
import { emulatedBluetooth } from '../../../simulator/testing/emulated_bluetooth';
import type { BluetoothDeviceTypeEnum } from '../bluetooth_device_type';
import { BluetoothDeviceExtension } from '../device_extensions';

/** The person's device, as the server describes it. */
export const registered = (remoteId: string, modelName: string, deviceCode: string | null = null) =>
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
    deviceCode,
  });

/** A phone with these devices in reach; it is the application's. */
export function phoneNear(...devices: EmulatedDevice[]): TestPlatform {
  const phone = { ...testPlatform(), bluetooth: emulatedBluetooth(...devices).bluetooth };
  installPlatform(phone);
  return phone;
}

/**
 * Starts the driver that belongs to the model, and collects what it delivers: `[{ SYS: '120', DIAS: '80' }]`, and
 * the records themselves.
 * A fitness band may need its key. A phone that does not keep its readings may be killed before they are on its disk.
 */
export function startDriver(
  { remoteId, name, rssi }: EmulatedDevice,
  modelName: BluetoothDeviceTypeEnum,
  { keeps = true, deviceCode = null as string | null } = {},
) {
  const driver = BluetoothDeviceExtension.toGenericDevice(
    { remoteId, name },
    rssi,
    registered(remoteId, modelName, deviceCode),
  );
  if (!driver) throw new Error(`${modelName} has no driver`);
  const records: MeasurementDataModel[] = [];
  const readings: Record<string, string>[] = [];
  driver.measurementStream.listen((delivered) => {
    records.push(...delivered);
    for (const { dataType, data } of delivered) {
      const values = dataType.map((code, index) => [code, data[index]]);
      readings.push(values.length > 0 ? Object.fromEntries(values) : { marker: data[0] });
    }
    if (keeps) driver.confirm(delivered);
  });
  const start = driver.startMeasuring();
  return { driver, records, readings, start };
}
