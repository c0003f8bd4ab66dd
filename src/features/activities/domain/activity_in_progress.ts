import { getIt } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';
import { activityTypeOf } from '../data/activity_type.enum';
import { GoogleFitRepository } from '../data/google_fit.repository';

const key = 'activityInProgressKey';

/** The kind of the activity that the phone is recording, which outlives a restart; undefined when there is none. */
export const activityInProgress = () => activityTypeOf(platform.preferences.get(key));

export const setActivityInProgress = (kind: string | null) => platform.preferences.set(key, kind ?? '');

/** At a sign-out, since nobody could stop it later. What was recorded stays in Google Fit. */
export async function endActivityInProgress() {
  if (activityInProgress()) await getIt(GoogleFitRepository).stopActivity();
}
