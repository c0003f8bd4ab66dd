import { ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { CallState } from '@/features/calls/domain/call_state';
import { WebRTCController } from '@/features/calls/domain/webrtc.controller';
import * as Utils from '@/utils/utils';
import { askForConsentLater } from '../domain/resume_session';
import { UserProfileLoadingController } from '../domain/user_profile_loading.controller';
import { StartFailure } from './start_failure';

export const page = (): Page => {
  const controller = new UserProfileLoadingController();
  return { Screen: UserProfileLoadingScreen, controller, whileOpen: () => openSession(controller) };
};

/** Stands between a call's notification and the call. */
function UserProfileLoadingScreen() {
  const controller = useRouteController(UserProfileLoadingController);
  useBackGuard(refuseBack);
  return (
    <main className="h-full">
      {controller.viewState === ViewState.error ? (
        <StartFailure onRetry={() => controller.load()} />
      ) : (
        <LoadingIndicator />
      )}
    </main>
  );
}

/** Loads the session, and goes on as soon as it is open. */
export function openSession(controller: UserProfileLoadingController) {
  const stop = controller.addListener(() => {
    if (controller.viewState !== ViewState.idle) return;
    stop();
    goOn().catch(Utils.logFailure);
  });
  controller.load().catch(Utils.logFailure);
  return stop;
}

/** Home takes the call. What stands before home, such as a PIN or the terms of a first sign-in, comes after the call. */
async function goOn() {
  const { hasFastLogin, firstTimeLogin } = sessionManager;
  if (!hasFastLogin && !firstTimeLogin) {
    askForConsentLater();
    await rootNavigator.replaceNamed('/home_screen');
    return;
  }
  sessionManager.isLocked = hasFastLogin;
  const calls = getIt(WebRTCController);
  calls.ringPendingCall();
  // It waits on while the application is in the background; one that can't be read never rings.
  const isExpected = calls.callState !== CallState.idle || sessionManager.pendingCallMessage !== null;
  if (!isExpected) await Utils.popVideoCallScreen();
}
