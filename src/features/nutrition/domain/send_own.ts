import { getIt } from '@/core/injection/get_it';
import type { RememberedPerson } from '@/core/session/remember_person';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementDataModel } from '@/models/measurement_data.model';

/**
 * Puts a meal or a dose into the patient's own record; answers whether the server holds it now. When no answer came, it
 * is sent again, and kept once: whoever hears wrongly that it is missing writes down another one. It is of the given person, and
 * never goes into the record of who has signed in since.
 */
export async function sendOwn(measurement: MeasurementDataModel, person: RememberedPerson): Promise<boolean> {
  const send = async () => {
    if (!person.isSignedIn()) return null;
    const username = sessionManager.credentials.username ?? '';
    const people = { patient: username, sender: username };
    return getIt(MeasurementsRepository).sendMeasurements([measurement], people);
  };
  const answer = (await send()) ?? (await send());
  return Boolean(answer?.held.length);
}
