import { Customizations } from '@/core/customizations/customizations';
import { sessionManager } from '@/core/session/session_manager';

/** The parts of a patient's record. */
export enum TabType {
  home = 'home',
  clinicalData = 'clinicalData',
  health = 'health',
  tasks = 'tasks',
  surveys = 'surveys',
  helpContent = 'helpContent',
  devices = 'devices',
  chat = 'chat',
  patientLocation = 'patientLocation',
  userData = 'userData',
}

/** Those that the signed-in carer sees, in their order. */
export function patientTabItems(): readonly TabType[] {
  const isProfessional = sessionManager.hasProfile(['FCT']);
  if (!isProfessional && !sessionManager.hasProfile(['ICT'])) return [TabType.tasks, TabType.userData];
  const { surveyPreferenceSync, helpVideosPreferenceSync } = sessionManager.featurePreferences;
  const isHidden: Partial<Record<TabType, boolean>> = {
    clinicalData: !Customizations.showPatientNotes,
    surveys: !isProfessional || !surveyPreferenceSync,
    helpContent: !helpVideosPreferenceSync,
    patientLocation: !Customizations.showPatientGeolocation,
  };
  return Object.values(TabType).filter((tab) => !isHidden[tab]);
}
