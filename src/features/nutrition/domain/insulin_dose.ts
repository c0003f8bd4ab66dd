import { differenceInHours } from 'date-fns';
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
