import { rootNavigator } from '@/core/navigation/navigator';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { ConfirmBiometricsDialog } from './confirm_biometrics.dialog';
import { ConfirmPatternDialog } from './confirm_pattern.dialog';
import { ConfirmPinDialog } from './confirm_pin.dialog';
import type { ConfirmationProps } from './confirmation';

const dialogs = {
  [LoginMethodEnum.biometric]: ConfirmBiometricsDialog,
  [LoginMethodEnum.pattern]: ConfirmPatternDialog,
  [LoginMethodEnum.pin]: ConfirmPinDialog,
};

/** Asks over the screen in view for the method's proof. Done when the dialog has closed, with or without it. */
export function openConfirmation(method: LoginMethodEnum, props: ConfirmationProps): Promise<unknown> {
  const Dialog = dialogs[method];
  return rootNavigator.showDialog(() => <Dialog {...props} />, {
    barrier: 'bg-transparent',
    isDismissible: false,
  });
}
