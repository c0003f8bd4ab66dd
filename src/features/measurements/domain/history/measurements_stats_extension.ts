import { differenceInCalendarDays } from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import { mean as meanOf } from '@/utils/mean';
import { momentOf, valueAt } from './measured_values';
import { ofWholeDays, withSums } from './portions';

export interface MeasurementStats {
  /** Of measurements; the other figures are those of their values, or of each day's sum of steps or calories. */
  readonly count: number;
  readonly mean: number;
  readonly minimum: number;
  readonly maximum: number;
  readonly median: number;
  readonly standardDeviation: number;
}

/** Where values are heading. */
export enum Tendency {
  rising = 'rising',
  steady = 'steady',
  falling = 'falling',
}

const sumOf = (numbers: readonly number[]) => numbers.reduce((sum, number) => sum + number, 0);

function medianOf(numbers: readonly number[]) {
  const sorted = [...numbers].sort((one, other) => one - other);
  const middle = (sorted.length - 1) / 2;
  return meanOf([sorted[Math.floor(middle)], sorted[Math.ceil(middle)]]);
}

/** The slope of the straight line that fits the points best; NaN when they all lie on one x. */
function slopeOf(points: readonly { x: number; y: number }[]) {
  const [x, y] = [meanOf(points.map((point) => point.x)), meanOf(points.map((point) => point.y))];
  const spread = sumOf(points.map((point) => (point.x - x) ** 2));
  return sumOf(points.map((point) => (point.x - x) * (point.y - y))) / spread;
}

/** A change of less than this a day, in the value's own unit, counts as none. */
const leastSlope = 0.0005;

export const MeasurementsStatsExtension = {
  /** About the values at an index. There has to be one. */
  toStats(measurements: readonly MeasurementModel[], index: number): MeasurementStats {
    const valuesOf = (some: readonly MeasurementModel[]) =>
      some.map((measurement) => valueAt(measurement, index)).filter((value) => value !== null);
    const values = valuesOf(ofWholeDays(withSums(measurements)));
    const mean = meanOf(values);
    return {
      count: valuesOf(measurements).length,
      mean,
      minimum: Math.min(...values),
      maximum: Math.max(...values),
      median: medianOf(values),
      standardDeviation: Math.sqrt(meanOf(values.map((value) => (value - mean) ** 2))),
    };
  },

  /** Steady as long as there are no values of different days. */
  toTendency(measurements: readonly MeasurementModel[], index: number): Tendency {
    const points = ofWholeDays(withSums(measurements)).flatMap((measurement) => {
      const y = valueAt(measurement, index);
      return y === null ? [] : [{ x: differenceInCalendarDays(momentOf(measurement), 0), y }];
    });
    const slope = slopeOf(points);
    if (slope >= leastSlope) return Tendency.rising;
    return slope <= -leastSlope ? Tendency.falling : Tendency.steady;
  },
};
