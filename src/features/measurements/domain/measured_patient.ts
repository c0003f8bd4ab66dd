import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { PatientsRepository } from '@/features/patients/data/patients.repository';

const isPatient = () => sessionManager.hasProfile(['USR', 'INS']);

/**
 * The entity id of the patient whose readings are taken: the one whom a carer has opened, the one whose task a
 * carer does, or the signed-in person.
 */
export function measuredPatientId(taskPatientId: string): number {
  const { selectedPatient, credentials } = sessionManager;
  const doesTaskOfOther = !isPatient() && taskPatientId !== '';
  return selectedPatient?.idEntity ?? Number(doesTaskOfOther ? taskPatientId : credentials.entity);
}

/** Null for somebody who is no patient of the signed-in person, or when that cannot be found out. */
export async function usernameOfPatient(patientId: number): Promise<string | null> {
  const { selectedPatient, credentials } = sessionManager;
  if (selectedPatient?.idEntity === patientId) return selectedPatient.username;
  if (isPatient()) return Number(credentials.entity) === patientId ? credentials.username : null;
  const patients = await getIt(PatientsRepository).getPatients();
  return patients?.find(({ idEntity }) => idEntity === patientId)?.username ?? null;
}
