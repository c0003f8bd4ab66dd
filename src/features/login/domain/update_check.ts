import { compareVersions, validateStrict } from 'compare-versions';
import type { MinAppVersionModel } from '@/core/configuration/server_config.model';

/** A required update has to be made; a recommended one can be put off. */
export type UpdateOffer = 'required' | 'recommended' | null;

/** What isn't a version says nothing: it must neither lock people out nor stop the start. */
const isBelow = (version: string, limit: string | null) =>
  limit !== null && validateStrict(version) && validateStrict(limit) && compareVersions(version, limit) < 0;

/** `offersLeft`: how many more times a recommended update may be brought up. */
export function updateOffer(
  appVersion: string,
  { minAppVersionRequired, appVersionRecommended }: MinAppVersionModel,
  offersLeft: number,
): UpdateOffer {
  if (isBelow(appVersion, minAppVersionRequired)) return 'required';
  if (isBelow(appVersion, appVersionRecommended) && offersLeft > 0) return 'recommended';
  return null;
}
