import { AnalyticsHelper } from '@/core/analytics/analytics_helper';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import { AddMeasurementHelper } from '../data/add_measurement_helper';
import { MeasurementsRepository } from '../data/measurements.repository';
import type { Readings } from './collected_readings';
import { usernameOfPatient } from './measured_patient';

/** Answers those readings that the server does not hold now: none when all went well. */
export async function sendReadings(readings: Readings, patientId: number): Promise<Readings> {
  const sender = sessionManager.credentials.username;
  const patient = await usernameOfPatient(patientId);
  if (!patient || !sender) return readings;
  const unsent = await AddMeasurementHelper.processBatchMeasurements(
    readings,
    patientId,
    { patient, sender },
    getIt(MeasurementsRepository),
  );
  AnalyticsHelper.logEvent('add_measurements', {
    success: String(unsent.length === 0),
    number: readings.length,
    manual_added: readings.filter(({ manual }) => manual).length,
  }).catch(Utils.logFailure);
  return unsent;
}
