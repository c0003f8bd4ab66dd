import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { Router } from '@/core/navigation/router';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';

const shownMs = 1500;

/** The page shows the same picture from its first moment on, before any program of it runs. */
export function SplashScreen() {
  return (
    <main>
      <img className="fixed inset-0 size-full" src="/splash.svg" alt="Kelvora" />
    </main>
  );
}

/** Goes on when the picture has been seen for a moment and the texts are there. */
export function startScreenTransition() {
  let isOpen = true;
  preloadNextScreens().catch(Utils.logFailure);
  const goOn = async () => {
    await new Promise((resolve) => setTimeout(resolve, shownMs - performance.now()));
    await translator.loads.until((count) => count > 0);
    // The partner platform's login leads on by itself.
    if (!isOpen || sessionManager.openedFromPartnerIntent) return;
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

/** While the picture is seen, all that comes after it is loaded. */
async function preloadNextScreens() {
  await Router.preload('/login_screen_gate');
  if (sessionManager.hasFastLogin) await import('@/features/fast_login/ui/open_confirmation');
  await Router.preload(sessionManager.credentials.accessToken ? '/home_screen' : '/login_screen');
}
