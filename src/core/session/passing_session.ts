import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

export const passingSessionKey = 'passingSessionKey';

/**
 * For whoever is signed in for a moment only, is just signing in, or is about to leave: the application can be closed at
 * any time. A logout before the next start does the same. A phone that can't write it down goes on without.
 */
export const endSessionAtNextStart = () => note(true);

export const keepSessionAtNextStart = () => note(false);

const note = (isPassing: boolean) =>
  platform.preferences.set(passingSessionKey, isPassing).catch(Utils.logFailure);

/** The application was closed before such a session had ended. */
export const isPassingSessionLeft = () => platform.preferences.get<boolean>(passingSessionKey) ?? false;
