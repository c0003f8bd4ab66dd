import { useEffect } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useBackGuard, useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import type { QuorlAuthenticationParams } from '@/models/quorl_authentication_params.model';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { AuthenticationQuorlLifeController } from '../domain/authentication_quorl_life.controller';

interface Arguments {
  quorlAuthenticationParamsKey: QuorlAuthenticationParams;
}

export const page = ({ quorlAuthenticationParamsKey }: Arguments): Page => ({
  Screen: AuthenticationQuorlLifeScreen,
  controller: new AuthenticationQuorlLifeController(quorlAuthenticationParamsKey),
  whileOpen: layOnSide,
});

/** The partner's devices lie on their side. */
function layOnSide() {
  platform.screen.lockLandscape().catch(Utils.logFailure);
  return () => void platform.screen.lockPortrait().catch(Utils.logFailure);
}

/** Stands around measuring: signs the partner's person in before it, and out after it. */
function AuthenticationQuorlLifeScreen() {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useRouteController(AuthenticationQuorlLifeController);
  const { loginSucceeded, viewState } = controller;

  async function leave() {
    if (!(await controller.leave())) return;
    // Where a closed application lives on, the splash screen below starts it anew.
    route.close();
    sessionManager.openedFromPartnerIntent = false;
  }
  const leaveNow = () => void leave().catch(Utils.logFailure);

  useBackGuard(() => {
    leaveNow();
    return false;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: measuring follows the login, and nothing else.
  useEffect(() => {
    if (!loginSucceeded) return;
    controller.resetSucceedLogin().catch(Utils.logFailure);
    rootNavigator
      .pushNamed('/measurement_quorl_life_screen')
      .then((isDone) => isDone && leave())
      .catch(Utils.logFailure);
  }, [loginSucceeded]);

  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState !== ViewState.error) return null;
  return (
    <main className="grid h-full place-content-center justify-items-center gap-24">
      <LoadingErrorMessage message={texts.text('homeScreen.genericErrorMsg')} />
      <div className="w-150">
        <AppButtonWidget text={texts.text('core.cancel')} onTap={leaveNow} />
      </div>
    </main>
  );
}
