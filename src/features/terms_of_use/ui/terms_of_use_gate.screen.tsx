import { ViewState } from '@/core/domain/base_controller';
import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { TermsOfUseScreenController } from '../domain/terms_of_use_screen.controller';
import { goOn } from './go_on';
import { TermsFailure } from './terms_failure';

export const page = (): Page => ({
  Screen: TermsOfUseGate,
  whileOpen: openTermsGate,
});

/** Seen only while it is asked what a person has to do after their first sign-in. */
function TermsOfUseGate() {
  const controller = useController(getIt(TermsOfUseScreenController));
  useBackGuard(refuseBack);
  return (
    <main className="h-full">
      {controller.viewState === ViewState.error ? (
        <TermsFailure controller={controller} />
      ) : (
        <LoadingIndicator />
      )}
    </main>
  );
}

/** Loads the terms, and goes on as soon as they are there. */
function openTermsGate() {
  const controller = getIt(TermsOfUseScreenController);
  let isOpen = true;
  const passAlone = async () => {
    // A call may ring above it.
    await rootNavigator.nothingElseIsOpen();
    if (isOpen) await pass(controller);
  };
  const stop = controller.addListener(() => {
    if (controller.viewState !== ViewState.success) return;
    stop();
    passAlone().catch(Utils.logFailure);
  });
  controller.getTermsOfUseData().catch(Utils.logFailure);
  return () => {
    isOpen = false;
    stop();
  };
}

async function pass(controller: TermsOfUseScreenController) {
  const nextRouteKey = '/login_method_screen';
  if (controller.termsOfUse?.accepted) await goOn(controller, nextRouteKey);
  else await rootNavigator.replaceNamed('/terms_of_use_screen', { nextRouteKey });
}
