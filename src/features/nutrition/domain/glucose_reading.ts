import { StringExtension } from '@/core/extensions/string_extension';
import type { MeasurementModel } from '@/models/measurement.model';

/** In mg/dL. */
export interface GlucoseReading {
  value: number;
  date: Date;
}

/** What meters can show, in mg/dL. Anything else is a mistake, or a value in another unit. */
const [lowest, highest] = [20, 600];
const unitOfGlucose = 'mg/dl';

/** Below this, somebody needs sugar and no insulin. */
export const lowGlucose = 70;

const minutesValid = 60;
/** The clocks of a phone and a server differ a little; more than this is a wrong date. */
const minutesAhead = 5;

export function isRecent({ date }: GlucoseReading, now = new Date()) {
  const minutes = Math.trunc((now.getTime() - date.getTime()) / 60_000);
  return minutes < minutesValid && minutes >= -minutesAhead;
}

/** The last glucose, if it still says how the patient is now. */
export function recentGlucose(measurements: readonly MeasurementModel[] | null, now = new Date()) {
  const last = measurements?.findLast(({ dataTypeGroupCode }) => dataTypeGroupCode === 'GLC');
  const reading = last && readGlucose(last);
  return reading && isRecent(reading, now) ? reading : null;
}

function readGlucose({ fullDate, values, unit }: MeasurementModel): GlucoseReading | null {
  const value = Number(values[0]);
  const isKnownUnit = !unit || unit.toLowerCase() === unitOfGlucose;
  if (!fullDate || !isKnownUnit || !(value >= lowest && value <= highest)) return null;
  try {
    return { value, date: StringExtension.toLocalDate(fullDate) };
  } catch {
    // Without its date, nobody knows whether it still holds.
    return null;
  }
}
