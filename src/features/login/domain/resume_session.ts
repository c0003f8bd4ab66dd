import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { UserRepository } from '@/features/account/data/user.repository';
import { sendPushAddressLater } from './push_address';
import { untilAnswered } from './until_answered';

/** Opens the session whose credentials the phone holds: the person has proved who they are, or needs no proof. */
export function resumeSession() {
  openSession();
  sendPushAddressLater();
}

/** Home can open at once, with or without a network; the profile follows when the server answers. */
export function openSession() {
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
