import { platform } from '@/platform/platform';
import { appLocalizations } from './app_localizations';

const lookMs = 60_000;

/**
 * What is called "today" is drawn anew at midnight, and when the application comes back to the front the next morning.
 * Answers the function that ends this.
 */
export function followDays(): () => void {
  let shownDay = new Date().toDateString();
  function look() {
    const day = new Date().toDateString();
    if (day === shownDay) return;
    shownDay = day;
    appLocalizations.notifyListeners();
  }
  const timer = setInterval(look, lookMs);
  // Timers rest while the phone sleeps.
  const stopListening = platform.lifecycle.state.listen(look);
  return () => {
    clearInterval(timer);
    stopListening();
  };
}
