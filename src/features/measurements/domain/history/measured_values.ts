import { isSameDay } from 'date-fns';
import { StringExtension, StringNullableExtension } from '@/core/extensions/string_extension';
import type { MeasurementModel } from '@/models/measurement.model';
import { plainNumber } from '@/models/measurement_value_state';

export const momentOf = ({ date, exactDate }: MeasurementModel): Date =>
  StringNullableExtension.toDateOrNull(date) ?? StringExtension.toLocalDate(exactDate);

/** Null for a night, and where a measurement has no such value or none that is a number. */
export const valueAt = ({ isNight, values }: MeasurementModel, index: number): number | null =>
  isNight ? null : plainNumber(values[index]);

/** What comes in while pages are loaded moves the last measurement of each page onto the next one too. */
export function eachOnce(pages: readonly (readonly MeasurementModel[])[]): readonly MeasurementModel[] {
  const ids = new Set<number | null>();
  return pages.flat().filter(({ id }) => {
    const isNew = id === null || !ids.has(id);
    ids.add(id);
    return isNew;
  });
}

export interface MeasurementDay {
  /** A moment of that day. */
  readonly day: Date;
  readonly measurements: readonly MeasurementModel[];
}

/** By the local calendar: the latest day first, and of each day the latest measurement. */
export function byDay(measurements: readonly MeasurementModel[]): MeasurementDay[] {
  const dated = measurements.map((measurement) => ({ measurement, moment: momentOf(measurement) }));
  dated.sort((one, other) => other.moment.getTime() - one.moment.getTime());
  const days: { day: Date; measurements: MeasurementModel[] }[] = [];
  for (const { measurement, moment } of dated) {
    const latest = days.at(-1);
    if (latest && isSameDay(latest.day, moment)) latest.measurements.push(measurement);
    else days.push({ day: moment, measurements: [measurement] });
  }
  return days;
}
