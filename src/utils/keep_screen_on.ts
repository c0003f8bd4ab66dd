import { platform } from '@/platform/platform';
import { logFailure } from './logging';

/** For what lasts long without a touch. Answers the function that lets the screen sleep again. */
export function keepScreenOn(): () => void {
  const kept = platform.screen.keepOn().catch((error) => {
    logFailure(error);
    return () => {};
  });
  return () => void kept.then((letSleep) => letSleep());
}
