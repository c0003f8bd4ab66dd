import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { MessageType } from '@/core/ui/message_type';
import { resumeSession } from '@/features/login/domain/resume_session';
import * as Utils from '@/utils/utils';
import type { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from '../domain/local_authentication.controller';

export interface ConfirmationProps {
  /** After the method is switched on, the first sign-in goes on; otherwise the dialog just closes. */
  navigateAfter?: boolean;
  /** Opens the application to whoever passes, in place of switching the method on. */
  verify?: boolean;
}

/** Where the first sign-in leads once the fast login is chosen or skipped. */
export const screenAfterFastLogin = () =>
  sessionManager.isPatient ? '/utilization_options_screen' : '/home_screen';

function openHome() {
  // A link may have chosen another server meanwhile, where nobody is signed in.
  const hasSession = Boolean(sessionManager.credentials.refreshToken);
  sessionManager.isLocked = false;
  if (hasSession) resumeSession();
  rootNavigator.pushNamedAndRemoveAll(hasSession ? '/home_screen' : '/login_screen');
}

/** What happens when the person has confirmed the method. */
export function useConfirmed(method: LoginMethodEnum, { navigateAfter, verify }: ConfirmationProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return async (successText: TextKey) => {
    if (route.isClosing) return;
    if (verify) {
      openHome();
      return;
    }
    if (!(await getIt(LocalAuthenticationController).enableMethod(method))) return;
    await Utils.showMessageDialog(texts.text(successText), MessageType.success, {
      barrierColor: 'bg-transparent',
    });
    await rootNavigator.untilOnTop(route);
    // The session may have ended meanwhile, which leads to the login.
    if (route.isClosing) return;
    if (navigateAfter) rootNavigator.pushNamedAndRemoveAll(screenAfterFastLogin());
    else route.close();
  };
}
