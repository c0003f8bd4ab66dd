import { platform } from '@/platform/platform';

const passingSessionKey = 'passingSessionKey';

/** For somebody who is signed in for a moment only. A logout before that does the same. */
export const endSessionAtNextStart = () => platform.preferences.set(passingSessionKey, true);

/** The application was killed before such a session had ended. */
export const isPassingSessionLeft = () => platform.preferences.get<boolean>(passingSessionKey) ?? false;
