import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { PatientsRepository } from '@/features/patients/data/patients.repository';

const isPatient = () => sessionManager.hasProfile(['USR', 'INS']);

/**
 * The entity id of the patient whose readings are taken: the one whom a carer has opened, the one whose task a
 * carer does, or the signed-in person. Null when that isn't known, or when nothing could be sent for want of a
 * user name.
 */
function findMeasuredPatient(taskPatientId: string): number | null {
  const { selectedPatient, personInView } = sessionManager;
  const doesTaskOfOther = !isPatient() && taskPatientId !== '';
  if (doesTaskOfOther && !selectedPatient?.idEntity) return Number(taskPatientId);
  return personInView.username === null ? null : personInView.idEntity;
}

export const isMeasuredPatientKnown = (taskPatientId: string) => findMeasuredPatient(taskPatientId) !== null;

/** Throws rather than take readings for somebody else. */
export function measuredPatientId(taskPatientId: string): number {
  const patientId = findMeasuredPatient(taskPatientId);
  if (patientId === null) throw new Error('Nobody knows whose readings these would be');
  return patientId;
}

/** Null for somebody who is no patient of the signed-in person, or when that cannot be found out. */
export async function usernameOfPatient(patientId: number): Promise<string | null> {
  const { selectedPatient, credentials } = sessionManager;
  if (selectedPatient?.idEntity === patientId) return selectedPatient.username;
  if (isPatient()) return Number(credentials.entity) === patientId ? credentials.username : null;
  const patients = await getIt(PatientsRepository).getPatients();
  return patients?.find(({ idEntity }) => idEntity === patientId)?.username ?? null;
}
