import { rootNavigator } from '@/core/navigation/navigator';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { LoginMethodEnum } from '@/features/fast_login/data/fast_login_method.model';
import { page as loginMethodPage } from '@/features/fast_login/ui/login_method.screen';
import { openConfirmation } from '@/features/fast_login/ui/open_confirmation';
import { page as utilizationOptionsPage } from '@/features/usage_options/ui/utilization_options.screen';
import { platform } from '@/platform/platform';
import type { Group } from '../group';

const { biometric, pattern, pin } = LoginMethodEnum;

const open = (page: Page) => rootNavigator.push({ page: async () => page });

export default {
  dialogs: {
    'New PIN': () => openConfirmation(pin, {}),
    'PIN 1234': async () => {
      await sessionManager.setPin('1234');
      return openConfirmation(pin, { verify: true });
    },
    'New pattern': () => openConfirmation(pattern, {}),
    'Pattern along the upper edge': async () => {
      await sessionManager.setPattern([0, 1, 2]);
      return openConfirmation(pattern, { verify: true });
    },
    'New fingerprint': () => openConfirmation(biometric, {}),
    'Fingerprint that is not recognised': () => {
      platform.biometrics.authenticate = async () => false;
      return openConfirmation(biometric, { verify: true });
    },
    'Choice of the method': () => {
      platform.biometrics.getAvailableKinds = async () => ['strong', 'weak'];
      return open(loginMethodPage());
    },
    'Usage options': () => open(utilizationOptionsPage()),
  },
} satisfies Group;
