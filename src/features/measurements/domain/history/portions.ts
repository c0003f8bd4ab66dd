import { isToday, startOfDay } from 'date-fns';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import type { MeasurementModel } from '@/models/measurement.model';
import { momentOf, valueAt } from './measured_values';

const inPortions: readonly string[] = [ManualDeviceTypeEnum.sc, ManualDeviceTypeEnum.cal];

/** Of steps and calories, a band tells those of a few minutes at a time: what counts is their sum. */
export const isPortion = ({ dataTypeGroupCode }: MeasurementModel) => inPortions.includes(dataTypeGroupCode);

/** Today more steps may follow: its sum counts only while there is no other day to compare it with. */
export function ofWholeDays(measurements: readonly MeasurementModel[]): readonly MeasurementModel[] {
  const earlier = measurements.filter((each) => !isPortion(each) || !isToday(momentOf(each)));
  return earlier.length > 0 ? earlier : measurements;
}

/** In place of the portions of one day, or another span of time, their sum. Whatever is no portion stays as it is. */
export function withSums(
  measurements: readonly MeasurementModel[],
  beginningOf: (moment: Date) => Date = startOfDay,
): readonly MeasurementModel[] {
  if (!measurements.some(isPortion)) return measurements;
  const spans = new Map<number, MeasurementModel[]>();
  for (const measurement of measurements) {
    // Portions without a number add nothing.
    if (valueAt(measurement, 0) === null) continue;
    const span = beginningOf(momentOf(measurement)).getTime();
    const portions = spans.get(span);
    if (portions) portions.push(measurement);
    else spans.set(span, [measurement]);
  }
  return [...spans.values()].map((portions) => {
    const sum = portions.reduce((total, portion) => total + valueAt(portion, 0)!, 0);
    return portions[0].copyWith({ values: [String(sum)] });
  });
}
