import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRoute } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { ServerHtml } from '@/core/ui/server_html';
import { SignOutButton } from '@/features/login/ui/sign_out_button';
import * as Utils from '@/utils/utils';
import { TermsOfUseScreenController } from '../domain/terms_of_use_screen.controller';
import { goOn, type NextRoute } from './go_on';
import { TermsFailure } from './terms_failure';

export const page = ({ nextRouteKey }: { nextRouteKey: NextRoute }): Page => ({
  Screen: termsOfUseScreen(nextRouteKey),
  whileOpen: () => loadMissingTerms(nextRouteKey),
});

/** Leads to the given screen once the terms are accepted. */
const termsOfUseScreen = (nextRoute: NextRoute) => () => <TermsOfUseScreen nextRoute={nextRoute} />;

function TermsOfUseScreen({ nextRoute }: { nextRoute: NextRoute }) {
  const controller = useController(getIt(TermsOfUseScreenController));
  const texts = useLocalizations();
  useBackGuard(refuseBack);
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget title={texts.text('termsOfUseScreen.title')} />
      <div className="min-h-0 grow overflow-y-auto px-20 pt-12 pb-20">
        {controller.termsOfUse?.accepted === false ? (
          <Terms controller={controller} nextRoute={nextRoute} />
        ) : controller.viewState === ViewState.error ? (
          <TermsFailure controller={controller} />
        ) : (
          <LoadingIndicator />
        )}
      </div>
    </main>
  );
}

interface TermsProps {
  controller: TermsOfUseScreenController;
  nextRoute: NextRoute;
}

/** Nobody accepts what they don't see: text and button come and go together. */
function Terms({ controller, nextRoute }: TermsProps) {
  const texts = useLocalizations();
  const route = useRoute();

  async function accept() {
    const isAccepted = await controller.acceptTerms();
    await rootNavigator.untilOnTop(route);
    if (route.isClosing) return;
    if (isAccepted) await goOn(controller, nextRoute);
    else await Utils.showMessageDialog(texts.text('termsOfUseScreen.errorAccepting'), MessageType.error);
  }

  return (
    <>
      <ServerHtml html={controller.formatTermsOfUseData} />
      <div className="flex flex-col gap-16 pt-24">
        <AppButtonWidget
          text={texts.text('termsOfUseScreen.accept')}
          isLoading={controller.viewState === ViewState.busy}
          onTap={accept}
        />
        <SignOutButton />
      </div>
    </>
  );
}

/** The gates have usually loaded the terms already. Those that come only now may have been accepted long ago. */
function loadMissingTerms(nextRoute: NextRoute) {
  const controller = getIt(TermsOfUseScreenController);
  const stop = controller.addListener(() => {
    if (!controller.termsOfUse?.accepted) return;
    stop();
    rootNavigator.replaceNamed(nextRoute).catch(Utils.logFailure);
  });
  if (!controller.termsOfUse) controller.getTermsOfUseData().catch(Utils.logFailure);
  return stop;
}
