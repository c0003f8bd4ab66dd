import { expect, test } from 'vitest';
import { MeasurementModel } from '@/models/measurement.model';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import { SleepStage } from '@/models/sleep_stage';
import { periodAround, TimeFormat } from './period';
import { isSimpleSession, partsInBed, sleepDays, stageShares, toStageParts } from './sleep_days';

const session = (date: string, ...parts: [startTime: string, endTime: string, stage: string][]) =>
  new MeasurementModel({
    ...{ date, values: [], state: 0, dataTypeGroupCode: 'SLP', manual: false },
    sleepData: parts.map(([start, end, stage]) => {
      const at = (time: string) => `${date.slice(0, 10)}T${time}`;
      return new SleepDataModel({ startTime: at(start), endTime: at(end), stage });
    }),
  });

test('a day holds its night and its naps, also when the clocks change', () => {
  const nap = session('2024-10-27T15:00', ['14:00', '15:00', 'SLEEPING']);
  const night = session('2024-10-27T07:00', ['03:30', '07:00', 'LIGHT']);
  const period = { start: new Date('2024-10-25T00:00'), end: new Date('2024-10-29T23:59:59') };
  const days = sleepDays([nap, night, session('2024-10-30T07:00', ['01:00', '07:00', 'REM'])], period);
  expect(days.map(({ day, minutes }) => [day.getDate(), minutes])).toEqual([
    ...[
      [25, 0],
      [26, 0],
      [27, 270],
      [28, 0],
      [29, 0],
    ],
  ]);
  expect(days[2].sessions).toEqual([nap, night]);
});

test('stages are measured without the time out of bed', () => {
  const night = session(
    '2024-03-10T07:00',
    ['00:00:00', '00:30:00', 'light'],
    ['00:30:00', '00:40:00', 'OUT_OF_BED'],
    ['00:40:00', '01:20:59', 'DEEP'],
    ['01:20:59', '01:21:20', 'REM'],
    ['01:30:00', '01:40:00', 'dreaming'],
  );
  const parts = partsInBed(night);
  expect(toStageParts(parts)).toEqual([
    { stage: SleepStage.light, minutes: 30 },
    { stage: SleepStage.deep, minutes: 40 },
    { stage: SleepStage.rem, minutes: 0 },
  ]);
  const shares = stageShares(parts, [SleepStage.rem, SleepStage.light, SleepStage.deep]);
  expect(shares.map(({ stage, minutes }) => [stage, minutes])).toEqual([
    [SleepStage.light, 30],
    [SleepStage.deep, 41],
  ]);
  expect(shares[0].share).toBeCloseTo(30 / 71.33, 3);
});

test('only a typed night has no stages to show', () => {
  const typed = session('2024-03-10T07:00', ['00:00', '07:00', 'SLEEPING']);
  expect([typed, session('2024-03-10T07:00', ['00:00', '07:00', 'DEEP'])].map(isSimpleSession)).toEqual([
    ...[true, false],
  ]);
});

test('time awake or out of bed is no sleep', () => {
  const night = session(
    '2024-03-10T07:00',
    ['00:00', '02:00', 'LIGHT'],
    ['02:00', '05:00', 'AWAKE'],
    ['05:00', '05:30', 'OUT_OF_BED'],
    ['05:30', '06:00', 'OUTOFBED'],
    ['06:00', '07:00', 'DEEP'],
  );
  const read = new MeasurementDataModel({
    ...{ date: night.date, data: [], dataType: ['SLP'], mac: 'API', sleepDataList: night.sleepData },
  });
  expect([night.totalSleepTime, read.totalSleepTime]).toEqual([180, 180]);
});

test('a night of which a band has told no parts counts with its light and deep minutes', () => {
  const night = session('2024-03-10T07:00').copyWith({ values: ['138', '279.0', '20'] });
  const [{ minutes, sessions }] = sleepDays([night], periodAround(new Date(night.date), TimeFormat.day));
  expect([minutes, sessions, isSimpleSession(night)]).toEqual([417, [night], true]);
});
