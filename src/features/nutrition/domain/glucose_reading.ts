import { parseISO } from 'date-fns';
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

const minutesSince = (date: Date, now: Date) => Math.trunc((now.getTime() - date.getTime()) / 60_000);

export interface GlucoseReading extends Reading {
  /** Not read from a device. */
  isTyped: boolean;
}

/** The last glucose in mg/dL that isn't dated ahead, if it still says how the patient is now. */
export function recentGlucose(
  measurements: readonly MeasurementModel[],
  now = new Date(),
): GlucoseReading | null {
  const isAhead = ({ fullDate }: MeasurementModel) =>
    minutesSince(parseISO(fullDate ?? ''), now) < -minutesAhead;
  const last = measurements
    .filter((each) => each.dataTypeGroupCode === 'GLC' && !isAhead(each))
    .toSorted((one, other) => (one.fullDate ?? '').localeCompare(other.fullDate ?? ''))
    .at(-1);
  const glucose = last && heldReading(last);
  if (!glucose || (last.unit && last.unit.toLowerCase() !== unitOfGlucose)) return null;
  const isUsable =
    glucose.value >= lowest && glucose.value <= highest && minutesSince(glucose.date, now) < minutesValid;
  return isUsable ? { ...glucose, isTyped: last.manual } : null;
}
