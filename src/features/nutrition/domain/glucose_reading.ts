import { differenceInHours } from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import { heldReading, type Reading } from './reading';

/** What meters can show, in mg/dL. Anything else is a mistake, or a value in another unit. */
const [lowest, highest] = [20, 600];
const unitOfGlucose = 'mg/dl';

/** Below this, somebody needs sugar and no insulin. */
export const lowGlucose = 70;

/** So long a glucose says how the patient is. */
const minutesValid = 60;
/** The clocks of a phone and a server differ a little; more than this is a wrong date. */
const minutesAhead = 5;

function isRecent({ date }: Reading, now: Date) {
  const minutes = Math.trunc((now.getTime() - date.getTime()) / 60_000);
  return minutes < minutesValid && minutes >= -minutesAhead;
}

export interface GlucoseReading extends Reading {
  /** Not read from a device. */
  isTyped: boolean;
  /** The entity id of who measured it, where the server tells. */
  takerId: number | null;
}

/** Null for what is no glucose in mg/dL. */
function glucoseOf(measurement: MeasurementModel | undefined): GlucoseReading | null {
  const reading = measurement && heldReading(measurement);
  if (!reading || (measurement.unit && measurement.unit.toLowerCase() !== unitOfGlucose)) return null;
  const { manual, formalEntity } = measurement;
  const isPossible = reading.value >= lowest && reading.value <= highest;
  return isPossible ? { ...reading, isTyped: manual, takerId: formalEntity?.idEntity ?? null } : null;
}

const isGlucose = ({ dataTypeGroupCode }: MeasurementModel) => dataTypeGroupCode === 'GLC';

/** The last glucose, if it still says how the patient is now. */
export function recentGlucose(measurements: readonly MeasurementModel[], now = new Date()) {
  const glucose = glucoseOf(measurements.findLast(isGlucose));
  return glucose && isRecent(glucose, now) ? glucose : null;
}

/** For the hours after the phone's clock has changed: only what is older than this is surely not from the last hour. */
const hoursDoubtful = 2;

/** Whether it may say how the patient is, though its hour may be that of another place. */
export const mayBeRecent = ({ date }: Reading) => differenceInHours(new Date(), date) < hoursDoubtful;

/** The glucose that reached the server last, whichever hour it carries. */
export function lastReceivedGlucose(measurements: readonly MeasurementModel[]) {
  const byArrival = measurements.filter(isGlucose).toSorted((one, other) => (one.id ?? 0) - (other.id ?? 0));
  const glucose = glucoseOf(byArrival.at(-1));
  return glucose && mayBeRecent(glucose) ? glucose : null;
}
