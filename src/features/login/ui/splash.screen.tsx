import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import type { Page } from '@/core/navigation/route_entry';
import { Router } from '@/core/navigation/router';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { pause } from '@/utils/waiting';

export const page = (): Page => ({
  Screen: SplashScreen,
  whileOpen: startScreenTransition,
});

const shownMs = 1500;

/** The page shows the same picture from its first moment on, before any program of it runs. */
function SplashScreen() {
  return (
    <main>
      {/* Unseen below the picture: it brings the one file of all icons. */}
      <AppImage asset="assets/images/logo-kelvora.png" className="size-1" />
      <img className="fixed inset-0 size-full" src="/splash.svg" alt="Kelvora" />
    </main>
  );
}

/** Goes on when the picture has been seen for a moment, and all that comes next is there. */
function startScreenTransition() {
  let isOpen = true;
  const preloaded = preloadNextScreens().catch(Utils.logFailure);
  const goOn = async () => {
    await pause(shownMs - performance.now());
    await translator.loads.until((count) => count > 0);
    await preloaded;
    // Not before: on a slow line, its many parts would hold up the first screens.
    platform.updates.install().catch(Utils.logFailure);
    // The partner platform's login leads on by itself, unless it can't be taken.
    await Utils.waitWhile(() => isOpen && sessionManager.openedFromPartnerIntent, Number.POSITIVE_INFINITY);
    if (!isOpen) return;
    const { openedFromCallPush } = sessionManager;
    await rootNavigator.replaceNamed(
      openedFromCallPush ? '/user_profile_loading_screen' : '/login_screen_gate',
    );
  };
  goOn().catch(Utils.logFailure);
  return () => {
    isOpen = false;
  };
}

/** While the picture is seen, all that comes after it is loaded: its letters too, which come only when they are used. */
const preloadNextScreens = () =>
  Promise.all([
    Router.preload(
      '/login_screen_gate',
      sessionManager.credentials.accessToken ? '/home_screen' : '/login_screen',
    ),
    sessionManager.hasFastLogin && import('@/features/fast_login/ui/open_confirmation'),
    ...[400, 600, 700].map((weight) => document.fonts.load(`${weight} 1em "Open Sans"`)),
  ]);
