import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { PatientsRepository } from '@/features/patients/data/patients.repository';
import type { PatientModel } from '@/models/patient.model';

/**
 * The entity id of the patient whose readings are taken: the one whom a carer has opened, the one whose task a
 * carer does, or the signed-in person. Null when that isn't known, or when nothing could be sent for want of a
 * user name.
 */
function findMeasuredPatient(taskPatientId: string): number | null {
  const { isPatient, selectedPatient, personInView } = sessionManager;
  const doesTaskOfOther = !isPatient && taskPatientId !== '';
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

/** Null for somebody who is no patient of the signed-in carer, or when that cannot be found out. */
async function findPatient(patientId: number): Promise<PatientModel | null> {
  const { isPatient, selectedPatient } = sessionManager;
  if (selectedPatient?.idEntity === patientId) return selectedPatient;
  if (isPatient) return null;
  const patients = await getIt(PatientsRepository).getPatients();
  return patients?.find(({ idEntity }) => idEntity === patientId) ?? null;
}

const isSignedInPerson = (patientId: number) => Number(sessionManager.credentials.entity) === patientId;

/** Null when it cannot be found out. */
export async function usernameOfPatient(patientId: number): Promise<string | null> {
  if (isSignedInPerson(patientId)) return sessionManager.credentials.username;
  return (await findPatient(patientId))?.username ?? null;
}

/** Null for the signed-in person too: nobody needs to be told who they are. */
export async function nameOfPatient(patientId: number): Promise<string | null> {
  if (isSignedInPerson(patientId)) return null;
  return (await findPatient(patientId))?.name ?? null;
}
