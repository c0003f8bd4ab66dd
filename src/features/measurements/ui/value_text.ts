import type { MeasurementModel } from '@/models/measurement.model';
import * as Utils from '@/utils/utils';

/** "128/82", the time asleep, or one value by its index. Empty when there are too many values for one line. */
export function valueText(measurement: MeasurementModel, index = -1) {
  const { hasSleepData, formattedTotalSleepTime, values } = measurement;
  if (hasSleepData) return formattedTotalSleepTime;
  const shown = index === -1 ? values : values.slice(index, index + 1);
  // The server writes whole numbers as "128.0".
  return Utils.getMeasurementValue(shown.map((value) => value.replace(/\.0$/, '')));
}
