/** Where measured values lie among the bounds that are set for a patient. */
export enum MeasurementValueState {
  criticallyLow = 'criticallyLow',
  low = 'low',
  good = 'good',
  high = 'high',
  criticallyHigh = 'criticallyHigh',
  unknown = 'unknown',
}

/** "summaryTab.…" names them. */
export const stateNames = {
  [MeasurementValueState.criticallyLow]: 'veryLow',
  [MeasurementValueState.low]: 'low',
  [MeasurementValueState.good]: 'good',
  [MeasurementValueState.high]: 'high',
  [MeasurementValueState.criticallyHigh]: 'veryHigh',
  [MeasurementValueState.unknown]: 'good',
} as const;

/** Critically low, low, high, critically high; null, or left out, where there is no such bound. */
export type ValueBounds = readonly (number | null)[];

const { criticallyLow, low, good, high, criticallyHigh, unknown } = MeasurementValueState;

const worstFirst = [criticallyHigh, criticallyLow, high, low];

/** Null for whatever else a device may have told: "--", "Lo" or nothing. */
export function plainNumber(text = ''): number | null {
  const value = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isFinite(value) ? value : null;
}

/** Null when no bound says anything about the value, or when it is no number. */
function judge(text: string, bounds: ValueBounds): MeasurementValueState | null {
  const value = plainNumber(text);
  const [criticalLowBound = null, lowBound = null, highBound = null, criticalHighBound = null] = bounds;
  if (value === null) return null;
  // Where the critical bound is missing, the other one takes its place.
  const lowest = criticalLowBound ?? lowBound;
  if (lowest !== null && value < lowest) return criticallyLow;
  if (lowBound !== null && value < lowBound) return low;
  if (highBound !== null && value <= highBound) return good;
  const highest = criticalHighBound ?? highBound;
  if (highest === null) return null;
  return value < highest ? high : criticallyHigh;
}

/** Judges each value by the bounds at its own position; the worst state counts. */
export function stateOfValues(
  values: readonly string[],
  thresholds: readonly ValueBounds[],
): MeasurementValueState {
  if (!thresholds[0]?.length) return unknown;
  const judged = thresholds.map((bounds, index) => {
    const value = values[index];
    return value === undefined ? null : judge(value, bounds);
  });
  return worstFirst.find((state) => judged.includes(state)) ?? good;
}
