import type { PatientModel, PatientStatus } from '@/models/patient.model';
import { healthOf } from './patient_health';

export enum PatientFilter {
  critical = 'critical',
  alert = 'alert',
  good = 'good',
  tasks = 'tasks',
  noTasks = 'noTasks',
  institution = 'institution',
  none = 'none',
  criticalAndAlert = 'criticalAndAlert',
}

type Test = (status: PatientStatus, patient: PatientModel, institution: string | null) => boolean;

/** Which patients stay in the list. */
export const passes: Record<PatientFilter, Test> = {
  critical: (status) => healthOf(status) === 'critical',
  alert: (status) => healthOf(status) === 'alert',
  good: (status) => healthOf(status) === 'good',
  tasks: ({ numberOfTasks }) => numberOfTasks > 0,
  noTasks: ({ numberOfTasks }) => numberOfTasks === 0,
  institution: (_, { institutionName }, institution) => institutionName === institution,
  none: () => true,
  criticalAndAlert: (status) => healthOf(status) !== 'good',
};
