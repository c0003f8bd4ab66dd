import { appLocalizations } from '@/core/localization/app_localizations';
import { record, text } from '@/models/record';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

/** The operator's pages: one in Portuguese, one for everybody else. */
class PrivacyPolicy extends record({ pt: text, other: text }) {}

/** The page for the language in use; null when the operator has none. */
export function privacyPolicyUrl(): string | null {
  const setting = platform.remoteConfig.get('privacyPolicy');
  if (!setting) return null;
  try {
    const { pt, other } = PrivacyPolicy.fromJson(JSON.parse(setting));
    return appLocalizations.currentLanguage === 'pt' ? pt : other;
  } catch (error) {
    Utils.logFailure(error);
    return null;
  }
}
