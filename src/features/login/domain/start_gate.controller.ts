import { ConfigHolder } from '@/core/configuration/config_holder';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';
import { LoginController } from './login.controller';
import { updateOffer } from './update_check';

/** A text that holds how many more times the recommended update may be offered. */
const rememberAppUpdateKey = 'rememberAppUpdateKey';

/** Decides what stands between the start of the application and home. */
export class StartGateController extends BaseController {
  get update() {
    return updateOffer(ConfigHolder.appVersion, ConfigHolder.appMinVersion, this.offersLeft);
  }

  async openStore() {
    await platform.screen.openUrl(ConfigHolder.appMinVersion.urlAndroid ?? '');
  }

  async putUpdateOff() {
    await platform.preferences.set(rememberAppUpdateKey, String(Math.max(0, this.offersLeft - 1)));
  }

  /** Where the stored session leads; without one, to the login. */
  async next(): Promise<'/login_screen' | '/home_screen'> {
    return (await getIt(LoginController).hasSession()) ? '/home_screen' : '/login_screen';
  }

  private get offersLeft() {
    const stored = platform.preferences.get<string>(rememberAppUpdateKey) ?? '3';
    return Number.parseInt(stored, 10) || 0;
  }
}
