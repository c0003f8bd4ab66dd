import { differenceInHours, max, startOfSecond } from 'date-fns';
import { rememberPerson } from '@/core/session/remember_person';
import { sessionManager } from '@/core/session/session_manager';
import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { toLocalIsoString } from '@/utils/date_format';
import * as Utils from '@/utils/utils';
import type { Reading } from './reading';
import { sendOwn } from './send_own';

/** So long insulin can still lower the glucose. */
const hoursActive = 4;

/** What may still be working of earlier doses. Nothing that is computed takes account of it. */
export interface ActiveInsulin {
  units: number;
  lastTaken: Date;
}

/** Adds up those of these doses that may still be working. */
export function activeInsulin(doses: readonly (Reading | null)[], now = new Date()): ActiveInsulin | null {
  const active = doses.filter(
    (dose) => dose !== null && dose.value > 0 && differenceInHours(now, dose.date) < hoursActive,
  ) as Reading[];
  if (active.length === 0) return null;
  // The server and the phone can both have a dose; the server keeps whole seconds.
  const keyOf = ({ date, value }: Reading) => `${startOfSecond(date).getTime()} ${value}`;
  const taken = new Map(active.map((dose) => [keyOf(dose), dose]));
  const units = [...taken.values()].reduce((sum, { value }) => sum + value, 0);
  // After a journey to the west, those from before it carry an hour that is still to come.
  const past = active.filter(({ date }) => date <= now);
  const lastTaken = max((past.length > 0 ? past : active).map(({ date }) => date));
  return { units: Number(units.toFixed(2)), lastTaken };
}

/** A dose that the patient takes now, for the record. */
export const insulinDose = (units: number) =>
  new MeasurementDataModel({
    date: toLocalIsoString(new Date()),
    data: [String(units)],
    dataType: ['INSV'],
    mac: 'Manual Insulin',
    manual: true,
  });

/**
 * Puts a dose that the patient takes into their record. Until the server holds it, it waits on the phone, so that the next
 * one isn't advised as if nothing had been taken. On a full phone without a network it is lost.
 */
export async function recordDose(dose: MeasurementDataModel): Promise<'recorded' | 'waiting' | 'lost'> {
  const person = rememberPerson();
  const patientId = Number(sessionManager.credentials.entity);
  const isKept = await Utils.succeeds(AddMeasurementHelper.insertMeasurements([dose], patientId));
  if (!(await sendOwn(dose, person))) return isKept ? 'waiting' : 'lost';
  await AddMeasurementHelper.deleteMeasurements([dose], patientId).catch(Utils.logFailure);
  return 'recorded';
}
