import { offlineManager } from '@/core/offline/offline_manager';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';

/** How long a logout tries to send what was done without a network. */
const sendingLimitMs = 5000;

/**
 * Signs out, once everything that waits is at the server. Where that can't be, the person decides: signing out
 * deletes it.
 */
export async function logOut(confirmLoss: () => Promise<boolean>) {
  if ((await hasUnsent()) && !(await confirmLoss())) return;
  await sessionManager.logOut({ losesUnsent: true });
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
