import { differenceInHours } from 'date-fns';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { toLocalIsoString } from '@/utils/date_format';
import type { Reading } from './reading';

/** So long insulin can still lower the glucose. */
const hoursActive = 4;

/** The latest of these doses that may still be working. Nothing that is computed takes account of it. */
export function activeInsulin(doses: readonly (Reading | null)[], now = new Date()): Reading | null {
  const active = doses.filter(
    (dose) => dose !== null && dose.value > 0 && differenceInHours(now, dose.date) < hoursActive,
  ) as Reading[];
  return active.sort((a, b) => a.date.getTime() - b.date.getTime()).at(-1) ?? null;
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

/** Whether the server holds it now. One that is sent again is kept once. */
export async function sendInsulinDose(dose: MeasurementDataModel): Promise<boolean> {
  const username = sessionManager.credentials.username ?? '';
  const people = { patient: username, sender: username };
  const held = await getIt(MeasurementsRepository).sendMeasurements([dose], people);
  return Boolean(held?.length);
}
