import { lightFormat } from 'date-fns';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { daysAround, existingDate, yearAround } from './picker_dates';

const written = (date: Date) => lightFormat(date, 'yyyy-MM-dd HH:mm');

// Lisbon's clocks change on 29 March and 25 October 2026.
beforeEach(() => vi.stubEnv('TZ', 'Europe/Lisbon'));
afterEach(() => vi.unstubAllEnvs());

test.each([
  ['2026-03-28T23:30', ['2026-03-27 23:30', '2026-03-28 23:30', '2026-03-29 23:30', '2026-03-30 23:30']],
  ['2026-10-25T00:30', ['2026-10-24 00:30', '2026-10-25 00:30', '2026-10-26 00:30', '2026-10-27 00:30']],
])('no day around %s is missing or doubled when the clocks change', (date, days) => {
  expect(daysAround(new Date(date), 1, 3).map(written)).toEqual(days);
});

test.each([
  ['2026-03-07T10:07:42', '2025-09-08 10:07', '2026-09-07 10:07', 365],
  ['2028-03-01T08:00', '2027-09-03 08:00', '2028-09-02 08:00', 366],
  // The year would begin on 29 February, which the next one lacks.
  ['2028-08-27T08:00', '2028-02-29 08:00', '2029-02-27 08:00', 365],
])('the year around %s has each of its days once', (date, first, last, count) => {
  const days = yearAround(new Date(date));
  expect([written(days[0]), written(days.at(-1)!), days.length]).toEqual([first, last, count]);
  expect(days[180]).toEqual(new Date(date));
});

test.each([
  [2026, 4, 31, '2026-4-30'],
  [2026, 2, 30, '2026-2-28'],
  [2028, 2, 30, '2028-2-29'],
  [1900, 2, 29, '1900-2-28'],
  [2026, 3, 31, '2026-3-31'],
  // The choice ends on 7 August 2029.
  [2029, 12, 3, '2029-8-3'],
  [2029, 8, 31, '2029-8-7'],
  [2029, 7, 31, '2029-7-31'],
])('in %i, month %i, day %i is chosen as %s', (year, month, day, expected) => {
  const chosen = existingDate({ year, month, day }, new Date(2029, 7, 7));
  expect([chosen.year, chosen.month, chosen.day].join('-')).toBe(expected);
});
