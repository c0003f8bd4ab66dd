import { rootNavigator } from '@/core/navigation/navigator';
import type { RouteEntry } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { platform } from '@/platform/platform';
import { log } from './logging';

/**
 * Whether the phone holds a session that can be used; an expired access token is renewed. Only the server's
 * refusal ends a session: without an answer it goes on.
 */
export async function verifyAndRefreshAccessToken(): Promise<boolean> {
  void log('Verifying access token');
  const { expirationTime, credentials } = sessionManager;
  if (expirationTime === null || !credentials.refreshToken) {
    void log('Skip verification for expirationTime null');
    return false;
  }
  if (Number(expirationTime) >= Date.now()) {
    void log('Token still valid');
    return true;
  }
  const isRenewed = await sessionManager.renewToken(credentials.accessToken);
  void log(isRenewed ? 'Token refreshed successfully.' : 'Error refreshing token');
  // A refusal has cleared the credentials away.
  return Boolean(sessionManager.credentials.refreshToken);
}

/**
 * Leaves the call screen after a call. A notification leads to a call past the fast login, and past what a first
 * sign-in asks for: who goes on from there has to pass that first.
 */
export async function popVideoCallScreen(callScreen?: RouteEntry): Promise<void> {
  const { isLoggedIn, openedFromCallPush, hasFastLogin, firstTimeLogin } = sessionManager;
  sessionManager.openedFromCallPush = false;
  if (!isLoggedIn) rootNavigator.pushNamedAndRemoveAll('/login_screen');
  else if (!openedFromCallPush) callScreen?.close();
  else
    rootNavigator.pushNamedAndRemoveAll(
      hasFastLogin || firstTimeLogin ? '/login_screen_gate' : '/home_screen',
    );
  await platform.screen.lockPortrait();
}
