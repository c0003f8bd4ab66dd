import { sessionManager } from '@/core/session/session_manager';

/** Whether the signed-in person is a patient who wants the exercise from Google Fit here. */
export const usesGoogleFit = () => sessionManager.isPatient && sessionManager.healthPreferences.googleFitSync;
