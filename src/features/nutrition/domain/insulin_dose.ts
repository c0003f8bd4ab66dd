import { differenceInHours, parseISO } from 'date-fns';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementModel } from '@/models/measurement.model';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { toLocalIsoString } from '@/utils/date_format';

/** So long insulin can still lower the glucose. */
const hoursActive = 4;

/** The last insulin, if it may still be working. Nothing that is computed takes account of it. */
export function activeInsulin(measurements: readonly MeasurementModel[] | null, now = new Date()) {
  const last = measurements?.findLast(({ dataTypeGroupCode }) => dataTypeGroupCode === 'INS');
  const units = Number(last?.values[0]);
  if (!last?.fullDate || !(units > 0)) return null;
  const date = parseISO(last.fullDate);
  return differenceInHours(now, date) < hoursActive ? { units, date } : null;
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
