import { createRoot } from 'react-dom/client';
import { AnalyticsHelper } from './core/analytics/analytics_helper';
import { drawingErrorHooks } from './core/errors/error_hooks';
import { startIntentListener } from './core/listeners/intent.listener';
import { followDays } from './core/localization/new_day';
import { translator } from './core/localization/translator';
import { rootNavigator } from './core/navigation/navigator';
import { NavigatorView } from './core/navigation/navigator_view';
import { Router } from './core/navigation/router';
import { SessionState, sessionManager } from './core/session/session_manager';
import { Announcer } from './core/ui/announcer';
import { BannerListener } from './core/ui/banner_listener';
import type { QuorlAuthenticationParams } from './models/quorl_authentication_params.model';
import { keepSizesWhileTyping } from './platform/screen/keep_sizes_while_typing';
import * as Utils from './utils/utils';

/** A name that the table lacks leads home, or to the login while nobody is signed in. */
const generateRoute = (name: string, args: unknown) => Router.generateRoute(name, args) ?? redirect(name);

function redirect(name: string) {
  const isLoggedIn = sessionManager.sessionState === SessionState.loggedIn;
  console.warn(`The '${name}' route was not found. Redirecting to ${isLoggedIn ? 'Home' : 'Login'}.`);
  return Router.generateRoute(isLoggedIn ? '/home_screen' : '/login_screen', undefined)!;
}

/** Screen readers pronounce the page accordingly. */
function nameLanguage() {
  document.documentElement.lang = translator.currentLanguage;
}

/** In place of whatever is open. The splash screen waits below, and starts anew where the application outlives its end. */
function openPartnerLogin(parameters: QuorlAuthenticationParams) {
  rootNavigator.pushNamedAndRemoveAll('/splash_screen');
  void rootNavigator.pushNamed('/authentication_quorl_life.screen', {
    quorlAuthenticationParamsKey: parameters,
  });
}

/** The partner platform's person is led on by their own screens. */
function openLogin() {
  if (!sessionManager.openedFromPartnerIntent) rootNavigator.pushNamedAndRemoveAll('/login_screen');
}

/** The shell: from here on, everything is a screen or a dialog on the navigator's stack. */
export function showApplication() {
  keepSizesWhileTyping();
  rootNavigator.start(generateRoute, '/splash_screen');
  sessionManager.sessionEnded.listen(openLogin);
  startIntentListener(openPartnerLogin).catch(Utils.logFailure);
  createRoot(document.getElementById('root')!, drawingErrorHooks).render(
    <BannerListener>
      <NavigatorView />
      <Announcer />
    </BannerListener>,
  );
  translator.loads.listen(nameLanguage);
  nameLanguage();
  followDays();
  AnalyticsHelper.logAppOpen().catch(Utils.logFailure);
}
