import { offlineManager } from '@/core/offline/offline_manager';
import { endSessionAtNextStart, keepSessionAtNextStart } from '@/core/session/passing_session';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';

/** How long a logout tries to send what was done without a network. */
const sendingLimitMs = 5000;

/**
 * Signs out, once everything that waits is at the server. Where that can't be, the person decides: signing out
 * deletes it. Whoever closes the application meanwhile is signed out, and what waits is kept for them.
 */
export async function logOut(confirmLoss: () => Promise<boolean>) {
  await endSessionAtNextStart();
  const losesUnsent = await hasUnsent();
  const isLeaving = !losesUnsent || (await confirmLoss());
  // The server or another window may have ended the session meanwhile.
  if (!sessionManager.isLoggedIn) return;
  if (isLeaving) await sessionManager.logOut({ losesUnsent });
  else await keepSessionAtNextStart();
}

/** What can't be read can't be promised to be safe either. */
async function hasUnsent() {
  try {
    return (await offlineManager.sendBeforeLogout(sendingLimitMs)) > 0;
  } catch (error) {
    Utils.logFailure(error);
    return true;
  }
}
