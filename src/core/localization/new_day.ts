import { followClock } from '../listeners/clock.listener';
import { appLocalizations } from './app_localizations';

/**
 * What is called "today" is drawn anew at midnight, and when the application comes back to the front the next morning.
 * Answers the function that ends this.
 */
export function followDays(): () => void {
  let shownDay = new Date().toDateString();
  return followClock(() => {
    const day = new Date().toDateString();
    if (day === shownDay) return;
    shownDay = day;
    appLocalizations.notifyListeners();
  });
}
