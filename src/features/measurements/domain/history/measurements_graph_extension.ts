import {
  eachDayOfInterval,
  eachHourOfInterval,
  eachMonthOfInterval,
  startOfDay,
  startOfHour,
  startOfMonth,
} from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import { MeasurementValueState, type ValueBounds } from '@/models/measurement_value_state';
import { mean } from '@/utils/mean';
import { momentOf, valueAt } from './measured_values';
import { type Period, TimeFormat } from './period';
import { isPortion, ofWholeDays, withSums } from './portions';

/** A measurement on a chart. */
export interface MeasurementGraphPoint {
  /** The position of its slot. */
  readonly x: number;
  readonly y: number;
  /** As the server judges it: 0 good, 1 alert, 2 critical. */
  readonly state: number;
}

/** The points of one value, from the first slot to the last. */
export type GraphLine = readonly MeasurementGraphPoint[];

/** The index that stands for every value of a measurement. */
export const allValues = -1;

/** A chart has a slot for each hour of a day, each day of a week or month, and each month of a year. */
const slots = {
  [TimeFormat.day]: { in: eachHourOfInterval, beginningOf: startOfHour },
  [TimeFormat.week]: { in: eachDayOfInterval, beginningOf: startOfDay },
  [TimeFormat.month]: { in: eachDayOfInterval, beginningOf: startOfDay },
  [TimeFormat.year]: { in: eachMonthOfInterval, beginningOf: startOfMonth },
};

const slotOf = (moment: Date, format: TimeFormat) => slots[format].beginningOf(moment).getTime();

export const isSameSlot = (one: Date, other: Date, format: TimeFormat) =>
  slotOf(one, format) === slotOf(other, format);

/** In the order in which charts and statistics show them. */
const judgedStates = [
  MeasurementValueState.criticallyLow,
  MeasurementValueState.low,
  MeasurementValueState.good,
  MeasurementValueState.high,
  MeasurementValueState.criticallyHigh,
] as const;

/** An average counts for two hours of the day. */
export const averagedHours = 2;

/** What charts draw of the measurements of a period. */
export const MeasurementsGraphExtension = {
  /** The beginnings of the slots. */
  toAbscissaGraph: (period: Period, format: TimeFormat): Date[] => slots[format].in(period),

  /**
   * One line for the value at the index, or a line for each value. A slot shows its first measurement that has one; of
   * steps and calories their sum, and for a month what its days have on average.
   */
  toMeasurementGraphPoints(
    measurements: readonly MeasurementModel[],
    period: Period,
    format: TimeFormat,
    index: number,
  ): GraphLine[] {
    const inSlots = new Map<number, MeasurementModel[]>();
    for (const measurement of withSums(measurements, format === TimeFormat.day ? startOfHour : startOfDay)) {
      const slot = slotOf(momentOf(measurement), format);
      inSlots.set(slot, [...(inSlots.get(slot) ?? []), measurement]);
    }
    const shown = MeasurementsGraphExtension.toAbscissaGraph(period, format).map(
      (slot) => inSlots.get(slot.getTime()) ?? [],
    );
    const lineOf = (value: number) =>
      shown.flatMap((inSlot, x) => {
        const first = inSlot.find((measurement) => valueAt(measurement, value) !== null);
        if (!first) return [];
        const counted = isPortion(first) ? ofWholeDays(inSlot) : [first];
        return [{ x, y: mean(counted.map((each) => valueAt(each, value)!)), state: first.state }];
      });
    return index === allValues ? positionsOfValues(measurements).map(lineOf) : [lineOf(index)];
  },

  /**
   * The average value of every two hours of the day, by the first of them; those without any are left out. Of steps and
   * calories it is what these hours bring on an average day.
   */
  toAverageMap(measurements: readonly MeasurementModel[], index: number): Map<number, number> {
    const counted = ofWholeDays(measurements);
    const days = counted.some(isPortion) ? withSums(counted).length : null;
    const sums = new Map<number, { sum: number; count: number }>();
    for (const measurement of counted) {
      const value = valueAt(measurement, index);
      if (value === null) continue;
      const hour = momentOf(measurement).getHours();
      const key = hour - (hour % averagedHours);
      const { sum, count } = sums.get(key) ?? { sum: 0, count: 0 };
      sums.set(key, { sum: sum + value, count: count + 1 });
    }
    return new Map([...sums].map(([key, { sum, count }]) => [key, sum / (days ?? count)]));
  },

  /** How many measurements, or days of steps, lie in each of the judged states. Without bounds, all are good. */
  toThresholdsMap(
    measurements: readonly MeasurementModel[],
    thresholds: readonly ValueBounds[],
    index: number,
  ): Map<MeasurementValueState, number> {
    const counts = new Map<MeasurementValueState, number>(judgedStates.map((state) => [state, 0]));
    for (const measurement of ofWholeDays(withSums(measurements))) {
      if (!measurement.isReadable(index)) continue;
      const judged = measurement.getMeasurementStateEnum(thresholds, index);
      const state = judged === MeasurementValueState.unknown ? MeasurementValueState.good : judged;
      counts.set(state, counts.get(state)! + 1);
    }
    return counts;
  },
};

/** Measurements of one kind may differ in how many values they have. */
function positionsOfValues(measurements: readonly MeasurementModel[]): number[] {
  const counts = measurements.map(({ isNight, values }) => (isNight ? 0 : values.length));
  return [...Array(Math.max(0, ...counts)).keys()];
}

/** The ends of a chart's vertical axis: whole numbers, with some room around the points. */
export const FlSpotsExtension = {
  minY: (lines: readonly GraphLine[]) => Math.floor(0.95 * Math.min(...lines.flat().map(({ y }) => y))),
  maxY: (lines: readonly GraphLine[]) => Math.ceil(1.05 * Math.max(...lines.flat().map(({ y }) => y))),
};
