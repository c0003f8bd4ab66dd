import type { MeasurementThresholdModel } from '@/models/measurement_threshold.model';
import type { ValueBounds } from '@/models/measurement_value_state';
import { MeasurementConstants } from '@/resources/measurement_constants';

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
export function getThresholdsByDataType(thresholds: Thresholds, groupCode: string): readonly ValueBounds[] {
  const dataTypes = MeasurementConstants.dataTypeGroupMap[groupCode] ?? [];
  const bounds = dataTypes.map((dataType) => boundsOf(thresholds, dataType) ?? noBounds);
  return bounds.flat().some((bound) => bound !== null) ? bounds : [];
}
