/*
 * Checks the date, text and locale helpers against fixed values. Most dates are written without a
 * time zone, so the results hold wherever the tests run.
 */
import { expect, test } from 'vitest';
import { DateTimeExtension } from './date_time_extension';
import { LocaleExtension } from './locale_extension';
import { StringExtension } from './string_extension';

/**
 * A text with a time but no zone is read as local. A bare date would be read as UTC, so midnight
 * is written out.
 */
const at = (text: string) => new Date(text);

// 10:15:00 and 10:15:59 are both cut to 10:15, so neither is before the other.
test.each([
  ['seconds do not count', '2026-03-07T10:15:00', '2026-03-07T10:15:59', false, false],
  ['minutes do', '2026-03-07T10:15:59', '2026-03-07T10:16:00', true, false],
  ['on another day', '2026-03-06T23:59', '2026-03-07T00:01', true, true],
])('before and after: %s', (_, earlier, later, isBefore, isBeforeByDay) => {
  const [a, b] = [at(earlier), at(later)];
  expect(DateTimeExtension.isBeforeX(a, b)).toBe(isBefore);
  expect(DateTimeExtension.isAfterX(b, a)).toBe(isBefore);
  expect(DateTimeExtension.isBeforeX(a, b, { withoutTime: true })).toBe(isBeforeByDay);
  expect(DateTimeExtension.isAfterX(b, a, { withoutTime: true })).toBe(isBeforeByDay);
});

// Month 13 of 2026 rolls over to January 2027. A zero counts as given and is not replaced by the
// source's hour or minute.
test.each([
  [{ day: 31 }, '2026-05-01T10:05'],
  [{ month: 13 }, '2027-01-10T10:05'],
  [{ hour: 0, minute: 0 }, '2026-04-10T00:00'],
])('10 April with %j', (parts, expected) => {
  expect(DateTimeExtension.copyWith(at('2026-04-10T10:05'), parts)).toEqual(at(expected));
});

// Two minutes across midnight make one day, while an earlier time on the same day still counts as
// similar.
test('days are counted by the calendar', () => {
  expect(DateTimeExtension.differenceByDay(at('2026-03-08T00:01'), at('2026-03-07T23:59'))).toBe(1);
  expect(DateTimeExtension.isAfterOrSimilarX(at('2026-03-07T00:01'), at('2026-03-07T23:59'))).toBe(true);
});

test('a date without a time zone is local, one with it is converted', () => {
  expect(StringExtension.toLocalDate('2026-03-07')).toEqual(at('2026-03-07T00:00'));
  expect(StringExtension.toLocalDate('2026-03-07 08:00:00')).toEqual(at('2026-03-07T08:00'));
  expect(StringExtension.toLocalDate('2026-03-07T08:00:00+01:00')).toEqual(at('2026-03-07T07:00Z'));
});

// The comparison minds upper and lower case, so FALSE is true.
test('only the exact words are false', () => {
  expect(['0', 'false', '', 'FALSE', 'no', '1'].map(StringExtension.toBoolean)).toEqual([
    ...[false, false, false],
    ...[true, true, true],
  ]);
});

test('Brazilian is not the Portuguese of Portugal', () => {
  expect(LocaleExtension.isPortuguese({ language: 'pt', country: 'PT' })).toBe(true);
  expect(LocaleExtension.isPortuguese({ language: 'pt', country: 'BR' })).toBe(false);
});
