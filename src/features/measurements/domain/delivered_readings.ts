import type { GenericDeviceModel } from '@/bluetooth/generic_device.model';
import { translator } from '@/core/localization/translator';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import * as Utils from '@/utils/utils';
import type { CollectedReadings } from './collected_readings';
import type { MeasuringPrompts } from './measuring_prompts';

interface Surroundings {
  readonly passiveMode: boolean;
  readonly readings: CollectedReadings;
  readonly prompts: MeasuringPrompts | null;
}

/** Keeps what a device delivers, as far as the device is registered for it. */
export async function handleDeviceMeasurement(
  reading: MeasurementDataModel,
  { userDevice }: GenericDeviceModel,
  elapsedMs: number,
  { passiveMode, readings, prompts }: Surroundings,
): Promise<void> {
  const [first] = reading.data;
  if (reading.hasSleepData) return readings.keep(reading);
  if (first === 'noData' && !passiveMode && readings.measurements.length === 0) {
    return prompts?.alert(translator.text('measurementScreen.noDataMessage'));
  }
  if (first === 'noKey' && !passiveMode) {
    return prompts?.alert(translator.text('measurementScreen.noKeyMessage'));
  }
  void Utils.log(
    `Got measurement: ${reading.data}, ${reading.dataType}, ${reading.date}, in ${elapsedMs} ms`,
  );
  const kept = _filterMeasurementData(reading, userDevice);
  if (kept) await readings.keep(kept);
}

/** The codes of the values that the server takes from this device. */
export const registeredCodes = ({ dataTypeGroupList }: MeasurementDeviceModel) =>
  new Set(
    dataTypeGroupList.flatMap(({ dataTypeList }) => dataTypeList.map(({ dataTypeCode }) => dataTypeCode)),
  );

/** Leaves of a reading what the device is registered for; null when that is nothing. */
export function _filterMeasurementData(
  reading: MeasurementDataModel,
  device: MeasurementDeviceModel,
): MeasurementDataModel | null {
  const registered = registeredCodes(device);
  const values = reading.dataType.map((code, index) => ({ code, value: reading.data[index] }));
  const kept = values.filter(({ code }) => registered.has(code));
  for (const { code, value } of values) {
    if (!registered.has(code)) void Utils.log(`Measurement discarded: ${code}  ${value}`);
  }
  if (kept.length === 0) return null;
  return reading.copyWith({ dataType: kept.map(({ code }) => code), data: kept.map(({ value }) => value) });
}
