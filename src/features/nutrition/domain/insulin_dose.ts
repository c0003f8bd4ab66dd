import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { toLocalIsoString } from '@/utils/date_format';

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
