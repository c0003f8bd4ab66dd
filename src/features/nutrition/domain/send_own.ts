import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementDataModel } from '@/models/measurement_data.model';

/**
 * Puts a meal or a dose into the patient's own record; answers whether the server holds it now. When no answer came, it
 * is sent again, and kept once: whoever hears wrongly that it is missing writes down another one.
 */
export async function sendOwn(measurement: MeasurementDataModel): Promise<boolean> {
  const username = sessionManager.credentials.username ?? '';
  const send = () =>
    getIt(MeasurementsRepository).sendMeasurements([measurement], { patient: username, sender: username });
  const answer = (await send()) ?? (await send());
  return Boolean(answer?.held.length);
}
