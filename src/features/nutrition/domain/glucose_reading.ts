import type { MeasurementModel } from '@/models/measurement.model';
import { heldReading, type Reading } from './reading';

/** What meters can show, in mg/dL. Anything else is a mistake, or a value in another unit. */
const [lowest, highest] = [20, 600];
const unitOfGlucose = 'mg/dl';

/** Below this, somebody needs sugar and no insulin. */
export const lowGlucose = 70;

/** So long a glucose says how the patient is. */
export const minutesValid = 60;
/** The clocks of a phone and a server differ a little; more than this is a wrong date. */
const minutesAhead = 5;

function isRecent({ date }: Reading, now: Date) {
  const minutes = Math.trunc((now.getTime() - date.getTime()) / 60_000);
  return minutes < minutesValid && minutes >= -minutesAhead;
}

export interface GlucoseReading extends Reading {
  /** Not read from a device. */
  isTyped: boolean;
}

/** The last glucose in mg/dL, if it still says how the patient is now. */
export function recentGlucose(
  measurements: readonly MeasurementModel[],
  now = new Date(),
): GlucoseReading | null {
  const last = measurements.findLast(({ dataTypeGroupCode }) => dataTypeGroupCode === 'GLC');
  const glucose = last && heldReading(last);
  if (!glucose || (last.unit && last.unit.toLowerCase() !== unitOfGlucose)) return null;
  const isUsable = glucose.value >= lowest && glucose.value <= highest && isRecent(glucose, now);
  return isUsable ? { ...glucose, isTyped: last.manual } : null;
}
