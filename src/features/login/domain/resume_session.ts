import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt } from '@/core/injection/get_it';
import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { sessionManager } from '@/core/session/session_manager';
import { UserRepository } from '@/features/account/data/user.repository';
import * as Utils from '@/utils/utils';

/**
 * Opens the session whose credentials the phone holds: the person has proved who they are, or needs no proof.
 * Home can open at once, with or without a network; the profile follows when the server answers.
 */
export function resumeSession() {
  sessionManager.logIn();
  untilAnswered(connectForCalls);
  if (!sessionManager.userProfile) untilAnswered(loadProfile);
}

/** What calls need is not loaded before somebody has signed in. */
async function connectForCalls(): Promise<boolean> {
  const { username } = sessionManager.credentials;
  const { WebRTCController } = await import('@/features/calls/domain/webrtc.controller');
  const isSamePerson = sessionManager.isLoggedIn && username === sessionManager.credentials.username;
  if (isSamePerson) getIt(WebRTCController).connectToSignalingServer();
  return true;
}

async function loadProfile(): Promise<boolean> {
  const { username } = sessionManager.credentials;
  const profile = await new UserRepository().getUserProfileByUsername(username ?? '');
  if (!profile || username !== sessionManager.credentials.username) return false;
  sessionManager.updateUserProfile(profile);
  return true;
}

/** Asks now, and again whenever a network or the person comes back, until there is an answer or the session ends. */
export function untilAnswered(ask: () => Promise<boolean>) {
  let isAsking = false;
  const stop = () => {
    for (const end of endings) end();
  };
  const attempt = async () => {
    if (isAsking) return;
    isAsking = true;
    const isAnswered = await ask().finally(() => {
      isAsking = false;
    });
    if (isAnswered) stop();
  };
  const again = () => void attempt().catch(Utils.logFailure);
  const endings = [
    sessionManager.onLogOut(stop),
    connectivityManager.connectivityChangedStream.listen((isConnected) => isConnected && again()),
    sessionLifecycle.listen((state) => state === 'resumed' && again()),
  ];
  again();
}
