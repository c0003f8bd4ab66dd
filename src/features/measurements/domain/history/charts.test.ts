import { lightFormat } from 'date-fns';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { MeasurementModel } from '@/models/measurement.model';
import { MeasurementValueState } from '@/models/measurement_value_state';
import { SleepDataModel } from '@/models/sleep_data.model';
import { allValues, FlSpotsExtension, MeasurementsGraphExtension } from './measurements_graph_extension';
import { MeasurementsStatsExtension } from './measurements_stats_extension';
import { periodAfter, periodAround, periodBefore, TimeFormat } from './period';

const { day, week, month, year } = TimeFormat;
const { criticallyLow } = MeasurementValueState;

const measured = (date: string, ...values: (number | string)[]) =>
  new MeasurementModel({
    ...{ date, values: values.map(String), state: 0, dataTypeGroupCode: 'WGT', manual: false },
  });
const daily = (...values: number[]) =>
  values.map((value, index) => measured(`2024-03-${10 + index}T08:00`, value));
const night = measured('2024-03-10T07:00', 5.5).copyWith({
  sleepData: [
    new SleepDataModel({ startTime: '2024-03-10T01:00', endTime: '2024-03-10T07:00', stage: 'REM' }),
  ],
});

describe('periods follow each other without gaps', () => {
  test.each([
    [week, '2024-03-10', '01.03-05.03', '06.03-10.03', '11.03-15.03'],
    [week, '2024-01-02', '24.12-28.12', '29.12-02.01', '03.01-07.01'],
    [month, '2024-01-31', '01.12-31.12', '01.01-31.01', '01.02-29.02'],
    [year, '2024-02-29', '01.01-31.12', '01.01-31.12', '01.01-31.12'],
    [day, '2024-02-29', '28.02-28.02', '29.02-29.02', '01.03-01.03'],
  ])('a %s at %s', (format, date, before, around, after) => {
    const period = periodAround(new Date(`${date}T08:15`), format);
    const text = ({ start, end }: typeof period) =>
      `${lightFormat(start, 'dd.MM')}-${lightFormat(end, 'dd.MM')}`;
    expect([periodBefore(period, format), period, periodAfter(period, format)].map(text)).toEqual([
      ...[before, around, after],
    ]);
    expect(lightFormat(period.start, 'HH:mm:ss')).toBe('00:00:00');
    expect(lightFormat(period.end, 'HH:mm:ss')).toBe('23:59:59');
    expect(periodAfter(period, format).start.getTime() - period.end.getTime()).toBe(1);
  });
});

describe('a chart shows the first measurement of each slot', () => {
  const points = (format: TimeFormat, index: number, ...measurements: MeasurementModel[]) =>
    MeasurementsGraphExtension.toMeasurementGraphPoints(
      measurements,
      periodAround(new Date('2024-05-10T00:00'), format),
      format,
      index,
    ).map((line) => line.map(({ x, y }) => `${x}:${y}`).join(' '));

  test('in each kind of period', () => {
    const measurements = [
      measured('2024-05-10T23:40', 120, 80),
      measured('2024-05-10T23:10', 130, 85),
      measured('2024-05-07T08:00', 110, 70),
    ];
    expect(points(week, allValues, ...measurements)).toEqual(['1:110 4:120', '1:70 4:80']);
    expect(points(week, 1, ...measurements)).toEqual(['1:70 4:80']);
    expect(points(day, 0, ...measurements)).toEqual(['23:120']);
    expect(points(month, 0, ...measurements)).toEqual(['6:110 9:120']);
    expect(points(year, 0, ...measurements)).toEqual(['4:120']);
  });

  test('and nothing of nights, of other days and of values that are not there', () => {
    expect(points(week, allValues, night.copyWith({ date: '2024-05-10T07:00' }))).toEqual([]);
    expect(points(week, 0, measured('2024-05-10T08:00'), measured('2024-05-11T08:00', 70))).toEqual(['']);
    expect(points(week, 3, measured('2024-05-10T08:00', 1, 2))).toEqual(['']);
  });

  test.each([
    [year, 12],
    [month, 31],
    [week, 5],
    [day, 24],
  ])('a %s has %i slots', (format, count) => {
    const period = periodAround(new Date('2024-05-10T12:00'), format);
    expect(MeasurementsGraphExtension.toAbscissaGraph(period, format)).toHaveLength(count);
  });

  test('with some room around the points', () => {
    const lines = [[{ x: 0, y: 80, state: 0 }], [{ x: 0, y: 120, state: 0 }]];
    expect([FlSpotsExtension.minY(lines), FlSpotsExtension.maxY(lines)]).toEqual([76, 126]);
  });
});

test('averages are taken over two hours of the day', () => {
  const measurements = [
    measured('2024-03-10T09:10', 80),
    measured('2024-03-09T08:50', 100),
    measured('2024-03-09T23:59', 70),
    night,
  ];
  expect([...MeasurementsGraphExtension.toAverageMap(measurements, 0)]).toEqual([
    [8, 90],
    [22, 70],
  ]);
});

test('blood pressure is judged by both values, and without bounds it is good', () => {
  const measurements = [measured('2024-03-10T08:00', 120, 95), measured('2024-03-09T08:00', 200, 80)];
  const bounds = [
    [80, 90, 140, 180],
    [50, 60, 90, 110],
  ];
  const counts = (thresholds: typeof bounds, index = allValues) =>
    Object.fromEntries(MeasurementsGraphExtension.toThresholdsMap(measurements, thresholds, index));
  const none = Object.fromEntries(
    Object.values(MeasurementValueState)
      .filter((state) => state !== 'unknown')
      .map((state) => [state, 0]),
  );
  expect(counts(bounds)).toEqual({ ...none, high: 1, criticallyHigh: 1 });
  expect(counts(bounds, 1)).toEqual({ ...none, high: 1, good: 1 });
  expect(counts([])).toEqual({ ...none, good: 2 });
});

test('statistics leave out what has no value', () => {
  const measurements = [...daily(4, 1, 3, 2), night, measured('2024-03-10T08:00')];
  const stats = MeasurementsStatsExtension.toStats(measurements, 0);
  expect(stats).toMatchObject({ count: 4, mean: 2.5, median: 2.5, minimum: 1, maximum: 4 });
  expect(stats.standardDeviation).toBeCloseTo(1.118, 3);
  expect(MeasurementsStatsExtension.toStats(daily(10, 2, 3), 0).median).toBe(3);
});

test.each([
  ['rising', daily(10, 11, 12)],
  ['falling', daily(12, 11, 10)],
  ['steady', daily(10, 10, 10)],
  ['steady', daily(10, 10.0004, 10.0008)],
  ['steady', [measured('2024-03-10T08:00', 1), measured('2024-03-10T20:00', 9)]],
  ['steady', [night]],
  ['steady', []],
])('values are %s', (tendency, measurements) => {
  expect(MeasurementsStatsExtension.toTendency(measurements, 0)).toBe(tendency);
});

describe('of steps, what counts is the sum of a day', () => {
  const steps = (date: string, ...portions: number[]) =>
    portions.map((portion, index) =>
      measured(`${date}T${String(20 - index)}:11`, portion).copyWith({
        dataTypeGroupCode: 'SC',
        state: index,
      }),
    );
  // The latest come first.
  const walked = [
    ...steps('2024-05-10', 12, 4000, 4256),
    ...steps('2024-05-09', 6000),
    ...steps('2024-04-30', 3000),
  ];
  const { toMeasurementGraphPoints, toAverageMap, toThresholdsMap } = MeasurementsGraphExtension;

  test.each([
    [day, '18:4256:2 19:4000:1 20:12:0'],
    [week, '3:6000:0 4:8268:0'],
    [month, '8:6000:0 9:8268:0'],
    [year, '3:3000:0 4:7134:0'],
  ])('on the chart of a %s', (format, expected) => {
    const period = periodAround(new Date('2024-05-10T00:00'), format);
    const shown = walked.filter(({ date }) => new Date(date) >= period.start);
    const [line] = toMeasurementGraphPoints(shown, period, format, allValues);
    expect(line.map(({ x, y, state }) => [x, y, state].join(':')).join(' ')).toBe(expected);
  });

  test('in numbers', () => {
    expect(MeasurementsStatsExtension.toStats(walked, 0)).toMatchObject({
      ...{ count: 5, mean: 5756, median: 6000, minimum: 3000, maximum: 8268 },
    });
    expect(Object.fromEntries(toThresholdsMap(walked, [[1000, 5000, null, null]], allValues))).toMatchObject({
      ...{ criticallyLow: 0, low: 1 },
    });
    expect(toAverageMap(walked, 0).get(18)).toBe((4256 + 4000) / 3);
    expect(MeasurementsStatsExtension.toTendency(walked, 0)).toBe('rising');
  });

  test('and that of today only while there is no other', () => {
    vi.useFakeTimers({ now: new Date('2024-05-10T09:00') });
    onTestFinished(() => void vi.useRealTimers());
    const [morning, yesterday] = [steps('2024-05-10', 300), steps('2024-05-09', 6000, 2000)];
    const all = [...morning, ...yesterday];
    expect(MeasurementsStatsExtension.toStats(all, 0)).toMatchObject({ mean: 8000, minimum: 8000 });
    expect(MeasurementsStatsExtension.toStats(morning, 0)).toMatchObject({ mean: 300 });
    expect(toThresholdsMap(all, [[1000, 5000, null, null]], allValues).get(criticallyLow)).toBe(0);
    expect(toAverageMap(all, 0).get(20)).toBe(6000);
    const lineOf = (format: TimeFormat) =>
      toMeasurementGraphPoints(all, periodAround(new Date(), format), format, 0)[0].map(({ y }) => y);
    expect([lineOf(week), lineOf(year)]).toEqual([[8000, 300], [8000]]);
  });
});

test('what is no number is neither drawn nor counted, and hides nothing else', () => {
  const measurements = ['--', '', '1,5', '72 (?)'].map((value) => measured('2024-03-10T08:00', value));
  const all = [...measurements, measured('2024-03-09T08:00', 70)];
  expect(MeasurementsStatsExtension.toStats(all, 0)).toMatchObject({ count: 1, mean: 70 });
  const counts = MeasurementsGraphExtension.toThresholdsMap(all, [[50, 60, 80, 90]], allValues);
  expect([...counts.values()]).toEqual([0, 0, 1, 0, 0]);
  const period = periodAround(new Date('2024-03-10T00:00'), year);
  const [line] = MeasurementsGraphExtension.toMeasurementGraphPoints(all, period, year, 0);
  expect(line).toEqual([{ x: 2, y: 70, state: 0 }]);
});
