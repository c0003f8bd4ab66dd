import { rootNavigator } from '@/core/navigation/navigator';
import { resumedCalls } from '@/core/push/push_messages';
import { sessionManager } from '@/core/session/session_manager';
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

/** At the start. Somebody may call, now or a moment ago: that leads to the call, and the fast login comes after it. */
export async function askForFastLogin(method: LoginMethodEnum) {
  const isCalled = () => sessionManager.openedFromCallPush && !sessionManager.isLoggedIn;
  const openCall = () => rootNavigator.pushNamedAndRemoveAll('/user_profile_loading_screen');
  if (isCalled()) return openCall();
  const stop = resumedCalls.listen(() => isCalled() && openCall());
  await openConfirmation(method, { navigateAfter: true, verify: true });
  stop();
}
