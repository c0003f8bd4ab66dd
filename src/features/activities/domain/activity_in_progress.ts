import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { activityTypeOf } from '../data/activity_type.enum';
import { GoogleFitRepository } from '../data/google_fit.repository';

const key = 'activityInProgressKey';

/** The kind of the activity that the phone is recording, which outlives a restart; undefined when there is none. */
export const activityInProgress = () => activityTypeOf(platform.preferences.get(key));

export const setActivityInProgress = (kind: string | null) => platform.preferences.set(key, kind ?? '');

/**
 * For whoever signs out or acts as a carer: nobody could end the recording later. What was recorded stays in Google Fit.
 */
export async function endActivityInProgress() {
  if (!activityInProgress()) return;
  await getIt(GoogleFitRepository).stopActivity();
  await setActivityInProgress(null);
}

/** Ends the recording once its patient acts as a carer. Answers the function that ends this. */
export const endActivityWithPatient = () =>
  sessionManager.profileSwitched.listen(() => {
    if (!sessionManager.isPatient) endActivityInProgress().catch(Utils.logFailure);
  });
