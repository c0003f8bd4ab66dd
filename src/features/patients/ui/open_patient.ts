import { ViewState } from '@/core/domain/base_controller';
import { getIfMade, getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import type { PatientModel } from '@/models/patient.model';
import * as Utils from '@/utils/utils';
import { loadPersonInView } from '../domain/load_person_in_view';
import { PatientController, type PatientPlace } from '../domain/patient.controller';
import type { TabType } from '../domain/tab_type';

/** Opens nobody where patients have just moved: a carer would measure and plan for somebody whom they did not choose. */
export function openTapped(patient: PatientModel, initialTab: TabType, place: PatientPlace) {
  if (!getIt(PatientController).hasJustMoved(place)) openPatient(patient, initialTab);
}

/** Until the record is closed, however that happens, everything that is shown or changed is this patient's. */
export function openPatient(patient: PatientModel, initialTab: TabType) {
  sessionManager.selectedPatient = patient;
  loadPersonInView();
  rootNavigator
    .pushNamed('/patient_details_screen', { initialTabKey: initialTab })
    .then(() => {
      sessionManager.selectedPatient = null;
      if (!sessionManager.isLoggedIn) return;
      loadPersonInView();
      // What the carer has measured, planned or done there counts in the list of patients.
      const patients = getIfMade(PatientController);
      return patients?.viewState === ViewState.idle ? patients.getData({ isUnseen: true }) : undefined;
    })
    .catch(Utils.logFailure);
}
