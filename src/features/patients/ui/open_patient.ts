import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import type { PatientModel } from '@/models/patient.model';
import * as Utils from '@/utils/utils';
import { loadPersonInView } from '../domain/load_person_in_view';
import type { TabType } from '../domain/tab_type';

/** Until the record is closed, however that happens, everything that is shown or changed is this patient's. */
export function openPatient(patient: PatientModel, initialTab: TabType) {
  sessionManager.selectedPatient = patient;
  loadPersonInView();
  rootNavigator
    .pushNamed('/patient_details_screen', { initialTabKey: initialTab })
    .then(() => {
      sessionManager.selectedPatient = null;
      if (sessionManager.isLoggedIn) loadPersonInView();
    })
    .catch(Utils.logFailure);
}
