import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { appLocalizations as texts } from '@/core/localization/app_localizations';
import { type LanguageCode, supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import * as Utils from './utils';

const speak = (language: LanguageCode) => translator.setNewLanguage(supportedLanguages[language]);

beforeEach(async () => {
  await speak('en');
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01T00:10') });
});
afterEach(() => vi.useRealTimers());

const march7 = new Date('2026-03-07T08:05');

test.each([
  ['en', 'Saturday, 7th March, 2026', 'saturday, 7 March, 08:05'],
  ['pt', 'Sábado, 7 de março, 2026', 'sábado, 7 de março, 08:05'],
  ['it', 'Sabato, 7 marzo, 2026', 'sabato, 7 marzo, 08:05'],
  ['nl', 'Zaterdag, 7 maart, 2026', 'zaterdag, 7 maart, 08:05'],
] as const)('%s writes dates its own way', async (language, reaction, appointment) => {
  await speak(language);
  expect(Utils.getLastReactionDate('2026-03-07T08:05', texts)).toBe(reaction);
  expect(Utils.getSchedulingDateTimeString(march7, texts)).toBe(appointment);
});

test.each([
  [1, '1st'],
  [2, '2nd'],
  [3, '3rd'],
  [4, '4th'],
  [11, '11th'],
  [12, '12th'],
  [13, '13th'],
  [21, '21st'],
  [22, '22nd'],
  [23, '23rd'],
  [31, '31st'],
])('day %i is the %s', (day, ordinal) => {
  const written = Utils.getFullWrittenDate(new Date(2026, 4, day), texts);
  expect(written).toBe(`${ordinal} May, 2026`);
});

describe('today and yesterday go by the calendar', () => {
  test.each([
    ['2026-03-01T00:05', 'Today at 00:05'],
    ['2026-02-28T23:30', 'Yesterday at 23:30'],
    ['2026-02-28T00:01', 'Yesterday at 00:01'],
    ['2026-02-27T23:59', '27/2/2026 at 23:59'],
  ])('a measurement of %s, seen just after midnight', (date, shown) => {
    expect(Utils.getMeasurementCardDate(date, texts)).toBe(` - ${shown}`);
  });

  test('a written date says today only today', () => {
    expect(Utils.getFullWrittenDate(new Date('2026-03-01T23:00'), texts)).toBe('Today, 1st March, 2026');
    expect(Utils.getFullWrittenDate(new Date('2026-02-28T23:30'), texts)).toBe('28th February, 2026');
  });

  test('surveys', () => {
    expect(Utils.getSurveyEndDate('2026-03-01T20:00', texts)).toBe('today');
    expect(Utils.getSurveyAnsweredOnDate('2026-03-01T00:01', texts)).toBe('Answered today');
    expect(Utils.getSurveyAnsweredOnDate('2026-02-28T23:59', texts)).toBe('Answered on 28th February');
  });
});

test('a server’s date is shown in local time', () => {
  const utc = new Date(Date.UTC(2026, 2, 7, 23, 30));
  expect(Utils.dateStringToTimeString('2026-03-07T23:30:00.000+0000')).toBe(
    Utils.getSchedulingTimeString(utc),
  );
  expect(['soon', ''].map(Utils.dateStringToTimeString)).toEqual(['soon', '']);
});

test.each([
  ['2026-12-21', '2026-12-27', '21 to 27 Dec 2026', '21 to 27 Dec'],
  ['2026-11-30', '2026-12-06', '30 Nov to 6 Dec 2026', '30 Nov to 6 Dec'],
  ['2026-12-27', '2026-12-27', '27 Dec 2026', '27 December'],
  ['2026-01-05', '2027-01-03', '5 Jan to 3 Jan 2027', '5 Jan to 3 Jan'],
])('the period from %s to %s', (start, end, week, period) => {
  expect(Utils.getWeekSelectorString(new Date(`${start}T00:00`), new Date(`${end}T00:00`), texts)).toBe(week);
  expect(Utils.getPeriodSelectorString(start, end, texts)).toBe(period);
});

test('requests carry padded dates, and a number that is no month has no name', () => {
  expect(Utils.formatDate(march7)).toBe('2026-03-07');
  expect([0, 12, 13].map((month) => Utils.getMonthString(month, texts))).toEqual(['', 'December', '']);
  expect([0, 7, 8].map((weekday) => Utils.getWeekdayString(weekday, texts))).toEqual(['', 'Sun', '']);
});
