import type { MeasurementModel } from '@/models/measurement.model';
import { plainNumber } from '@/models/measurement_value_state';
import * as Utils from '@/utils/utils';

/** "128/82", the time asleep, a meal's energy, or one value by its index. */
export function valueText(measurement: MeasurementModel, index = -1) {
  const { hasSleepData, formattedTotalSleepTime, values, dataTypeGroupCode } = measurement;
  if (hasSleepData) return formattedTotalSleepTime;
  return valuesText(index === -1 ? values : values.slice(index, index + 1), dataTypeGroupCode);
}

/** The same of values by themselves; three are the light, the deep and the waking minutes of a night. */
export function valuesText(values: readonly string[], dataTypeGroupCode: string) {
  if (values.length === 3) {
    const minutes = Number(Utils.getMeasurementValue(values));
    return Number.isNaN(minutes) ? '-' : Utils.formatMinutesToHoursAndMinutes(minutes);
  }
  // Of a meal's four values, the first is its energy.
  const shown = values.length > 3 ? values.slice(0, 1) : values;
  return Utils.getMeasurementValue(shown.map((value) => readableValue(value, dataTypeGroupCode)));
}

/**
 * Nobody counts parts of a heartbeat, though bands tell an average, and a weight that was converted from pounds has a dozen
 * decimals. What is no number is shown as it came.
 */
export function readableValue(value: string, dataTypeGroupCode: string) {
  const number = plainNumber(value);
  if (number === null) return value.trim() || '-';
  return String(Number(number.toFixed(dataTypeGroupCode === 'HBR' ? 0 : 2)));
}
