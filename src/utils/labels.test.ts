/*
 * Checks short labels against the English texts: repetitions, measurement values, units and
 * durations. Table rows pair inputs with the exact expected text, so a new case is a new row.
 */
import { beforeAll, expect, test } from 'vitest';
import { appLocalizations as texts } from '@/core/localization/app_localizations';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { PeriodicityModel, PeriodicityTypeEnum } from '@/models/periodicity.model';
import * as Utils from './utils';

// Returning the result lets Vitest wait for it, should it be a promise, before the first test.
beforeAll(() => translator.setNewLanguage(supportedLanguages.en));

const { single, hourly, daily, weekly } = PeriodicityTypeEnum;

// A missing interval is a single space, not an empty text. With null, the details still read as a
// count of one.
test.each([
  [single, 0, 'Once', ' ', 'Once'],
  [hourly, 1, 'Hourly', '1 hour', 'Every hour'],
  [daily, 3, 'Daily', '3 days', 'Every 3 days'],
  [weekly, 2, 'Weekly', '2 weeks', 'Every 2 weeks'],
  [weekly, null, 'Weekly', ' ', 'Every week'],
])('repetition %i every %s', (type, options, name, interval, details) => {
  const periodicity = new PeriodicityModel({ type, options });
  expect(Utils.getPeriodicityString(periodicity, texts)).toBe(name);
  expect(Utils.getIntervalString(periodicity, texts)).toBe(interval);
  expect(Utils.getDetailsScreenPeriodicityString(periodicity, texts)).toBe(details);
});

// Three values give 300 + 120 = 420, the third being left out; four give an empty text.
test.each([
  [['36.5'], '36.5'],
  [['120', '80'], '120/80'],
  [['300.0', '120.0', '30.0'], '420'],
  [['1', '2', '3', '4'], ''],
])('the values %j are shown as "%s"', (values, shown) => {
  expect(Utils.getMeasurementValue(values)).toBe(shown);
});

// Plain objects inherit "constructor", so a bare key lookup would find something there.
test.each([
  ['SYS', 'mmHg'],
  ['DIAS', ''],
  ['BGV', 'mg/dL'],
  ['BSO', '%'],
  ['BSC', ''],
  ['constructor', ''],
])('%s is counted in "%s"', (dataType, unit) => {
  expect(Utils.getMeasurementDataUnit(dataType, texts)).toBe(unit);
});

test.each([
  [95, '1h 35min'],
  [120, '2h'],
  [45, '45min'],
  [0, '0min'],
])('%i minutes are %s', (minutes, shown) => {
  expect(Utils.formatMinutesToHoursAndMinutes(minutes)).toBe(shown);
});
