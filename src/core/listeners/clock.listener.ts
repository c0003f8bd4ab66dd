import { platform } from '@/platform/platform';

const lookMs = 60_000;

/**
 * Looks once a minute what time has changed, and when the application comes back to the front: timers rest while the
 * phone sleeps. Answers the function that ends this.
 */
export function followClock(look: () => void): () => void {
  const timer = setInterval(look, lookMs);
  const stopListening = platform.lifecycle.state.listen(look);
  return () => {
    clearInterval(timer);
    stopListening();
  };
}
