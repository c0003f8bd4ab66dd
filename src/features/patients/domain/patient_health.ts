import { type PatientModel, PatientStatus } from '@/models/patient.model';

/** How a patient is doing, by the worst of their last measurements. */
export type PatientHealth = 'critical' | 'alert' | 'good';

export function healthOf(status: PatientStatus): PatientHealth {
  if (status.numberOfMeasurementsRed > 0) return 'critical';
  return status.numberOfMeasurementsOrange > 0 ? 'alert' : 'good';
}

/** The server leaves out a patient for whom there is nothing to count. */
export const nothingToCount = ({ idEntity, name, imgUrl }: PatientModel) =>
  new PatientStatus({
    idEntity: idEntity ?? 0,
    name: name ?? '',
    imgUrl: imgUrl ?? '',
    numberOfMeasurementsRed: 0,
    numberOfMeasurementsOrange: 0,
    numberOfTasks: 0,
  });

export const outsideBounds = (status: PatientStatus) =>
  status.numberOfMeasurementsRed + status.numberOfMeasurementsOrange;
