import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { UserProfileLoadingController } from '../domain/user_profile_loading.controller';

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

/** The call is taken at home. Where a fast login stands before that, it comes first. */
async function goOn() {
  if (sessionManager.hasFastLogin) await Utils.popVideoCallScreen();
  else await rootNavigator.replaceNamed('/home_screen');
}

export function UserProfileLoadingScreen() {
  const controller = useRouteController(UserProfileLoadingController);
  const texts = useLocalizations();
  useBackGuard(refuseBack);
  if (controller.viewState !== ViewState.error) {
    return (
      <main className="h-full">
        <LoadingIndicator />
      </main>
    );
  }
  return (
    <main className="grid h-full content-center gap-20 px-20 text-center">
      <p role="alert">{texts.text('homeScreen.genericErrorMsg')}</p>
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={() => controller.load()} />
      <AppButtonWidget
        text={texts.text('loginScreen.backToLogin')}
        outlined
        onTap={() => rootNavigator.pushNamedAndRemoveAll('/login_screen')}
      />
    </main>
  );
}
