import { QuorlAuthenticationParams } from '@/models/quorl_authentication_params.model';
import type { Intent } from '@/platform/links/links';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { SupportedLanguages } from '../localization/supported_languages';
import { translator } from '../localization/translator';
import { sessionManager } from '../session/session_manager';

const partnerAction = 'QUORLLIFE_AUTHENTICATION';

/** Opens the screen that signs the partner's person in. */
type OpenPartnerLogin = (parameters: QuorlAuthenticationParams) => unknown;

/**
 * The partner platform's application can start this one with a login. Its extras hold a password: neither they nor
 * the intent are ever logged. One that can't be read lets the application start as usual.
 */
export async function startIntentListener(openPartnerLogin: OpenPartnerLogin) {
  const handle = async (intent: Intent | null) => {
    if (intent?.action !== partnerAction) return;
    // The splash screen stays where it is while the partner's login leads on.
    sessionManager.openedFromPartnerIntent = true;
    try {
      const parameters = QuorlAuthenticationParams.fromJson(intent.extras);
      await setLanguage(parameters.language);
      openPartnerLogin(parameters);
    } catch (error) {
      sessionManager.openedFromPartnerIntent = false;
      void Utils.logError(error);
    }
  };
  platform.intents.intents.listen(handle);
  await handle(await platform.intents.getInitialIntent());
}

/** A login goes on in the earlier language when the wanted one can't be loaded. */
const setLanguage = (code: string) =>
  translator.setNewLanguage(SupportedLanguages.stringToLocale(code)).catch(Utils.logFailure);
