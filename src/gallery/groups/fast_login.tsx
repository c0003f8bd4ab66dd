import { sessionManager } from '@/core/session/session_manager';
import { LoginMethodEnum } from '@/features/fast_login/data/fast_login_method.model';
import { openConfirmation } from '@/features/fast_login/ui/open_confirmation';
import { platform } from '@/platform/platform';
import type { Group } from '../group';

const { biometric, pattern, pin } = LoginMethodEnum;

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
  },
} satisfies Group;
