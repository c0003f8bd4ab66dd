/*
 * Runs followDays on a fake clock and records each notice that appLocalizations sends.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { appLocalizations } from './app_localizations';
import { followDays } from './new_day';

afterEach(() => vi.useRealTimers());

test('what is called "today" is drawn anew at midnight and after a night in the background', async () => {
  // The fake clock comes first, so that the shown day and the timer of followDays both use it.
  vi.useFakeTimers({ now: new Date('2026-03-07T23:50') });
  const phone = testPlatform();
  installPlatform(phone);
  const drawn: string[] = [];
  const stops = [followDays(), appLocalizations.addListener(() => drawn.push(new Date().toDateString()))];
  await vi.advanceTimersByTimeAsync(9 * 60_000);
  expect(drawn).toEqual([]);
  // From 23:59 to 00:59 the clock is looked at every minute, but the day changes once.
  await vi.advanceTimersByTimeAsync(60 * 60_000);
  expect(drawn).toEqual(['Sun Mar 08 2026']);

  phone.setLifecycle('paused');
  // This moves the time without firing timers, as in a sleeping phone.
  vi.setSystemTime(new Date('2026-03-09T07:00'));
  phone.setLifecycle('resumed');
  await Promise.resolve();
  expect(drawn).toEqual(['Sun Mar 08 2026', 'Mon Mar 09 2026']);
  for (const stop of stops) stop();
});
