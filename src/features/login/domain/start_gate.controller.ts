import { ConfigHolder } from '@/core/configuration/config_holder';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { FastLoginMethodModel } from '@/features/fast_login/data/fast_login_method.model';
import { TermsOfUseScreenController } from '@/features/terms_of_use/domain/terms_of_use_screen.controller';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { LoginController, patienceMs } from './login.controller';
import { askForConsentLater } from './resume_session';
import { updateOffer } from './update_check';

/** A text that holds how many more times the recommended update may be offered. */
const rememberAppUpdateKey = 'rememberAppUpdateKey';

/** Decides what stands between the start of the application and home. */
export class StartGateController extends BaseController {
  /** Cleared when another screen takes the gate's place. */
  isOpen = true;

  get update() {
    return updateOffer(ConfigHolder.appVersion, ConfigHolder.appMinVersion, this.offersLeft);
  }

  /** Leads to the store or, where there is none, to the new version itself. Answers false when that can't be had yet. */
  async startUpdate(): Promise<boolean> {
    const { urlAndroid } = ConfigHolder.appMinVersion;
    if (urlAndroid && URL.canParse(urlAndroid)) {
      await platform.screen.openUrl(urlAndroid);
      return true;
    }
    return platform.updates.startNewest().catch((error) => {
      Utils.logFailure(error);
      return false;
    });
  }

  async putUpdateOff() {
    await platform.preferences.set(rememberAppUpdateKey, String(Math.max(0, this.offersLeft - 1)));
  }

  private get offersLeft() {
    const stored = platform.preferences.get<string>(rememberAppUpdateKey) ?? '3';
    return Number.parseInt(stored, 10) || 0;
  }

  /** What the phone asks for before it opens the session. */
  get fastLogin() {
    const { biometricsEnabled, patternEnabled, pinEnabled } = sessionManager;
    return FastLoginMethodModel.formLocalValue(biometricsEnabled, patternEnabled, pinEnabled).selected;
  }

  /** The screen that the stored session leads to; without one, the login. */
  async next() {
    if (!(await getIt(LoginController).hasSession())) return '/login_screen';
    // Whoever was interrupted in their first sign-in goes on with it.
    if (sessionManager.firstTimeLogin) return '/terms_of_use_gate';
    const terms = getIt(TermsOfUseScreenController);
    await Utils.atMost(patienceMs, terms.getTermsOfUseData(), undefined);
    // The server may have ended the session meanwhile.
    if (!sessionManager.isLoggedIn) return '/login_screen';
    if (!terms.hasAnswer) askForConsentLater();
    return terms.hasAnswer && !terms.termsOfUse?.accepted ? '/terms_of_use_screen' : '/home_screen';
  }
}
