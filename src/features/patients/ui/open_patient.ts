import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import type { PatientModel } from '@/models/patient.model';
import type { TabType } from '../domain/tab_type';

/** From now on, everything that a screen shows or changes is this patient's. */
export function openPatient(patient: PatientModel, tab: TabType) {
  sessionManager.selectedPatient = patient;
  void rootNavigator.pushNamed('/patient_details_screen', { initialTabKey: tab });
}
