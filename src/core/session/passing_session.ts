import { platform } from '@/platform/platform';
import { sessionManager } from './session_manager';

const passingSessionKey = 'passingSessionKey';

/** For somebody who is signed in for a moment only. A logout before that does the same. */
export const endSessionAtNextStart = () => platform.preferences.set(passingSessionKey, true);

/** The application was killed before such a session had ended. */
export async function endPassingSession() {
  if (platform.preferences.get<boolean>(passingSessionKey)) await sessionManager.logOut({ isForced: true });
}
