import type { ValueBounds } from '@/models/measurement_value_state';
import { MeasurementConstants } from '@/resources/measurement_constants';
import type { MeasurementThresholdModel } from '../data/measurement_threshold.model';

type Thresholds = readonly MeasurementThresholdModel[] | null;

const noBounds: ValueBounds = [null, null, null, null];

const boundsOf = (thresholds: Thresholds, dataType: string): ValueBounds | undefined =>
  thresholds?.find((each) => each.dataType === dataType)?.thresholds;

export const getThresholdsByType = (thresholds: Thresholds, dataType: string): ValueBounds =>
  boundsOf(thresholds, dataType) ?? [];

/**
 * The bounds for each value of a group, in the order of the values. Empty when none of them has a bound: then
 * the server's own judgement counts.
 */
export const getThresholdsByDataType = (thresholds: Thresholds, groupCode: string) =>
  boundsForEach(thresholds, MeasurementConstants.dataTypeGroupMap[groupCode] ?? []);

/** The same for a measurement's own data types. */
export function boundsForEach(thresholds: Thresholds, dataTypes: readonly string[]): readonly ValueBounds[] {
  const bounds = dataTypes.map((dataType) => boundsOf(thresholds, dataType) ?? noBounds);
  return bounds.flat().some((bound) => bound !== null) ? bounds : [];
}
