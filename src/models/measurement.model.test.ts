import { expect, test } from 'vitest';
import { MeasurementModel } from './measurement.model';
import { MeasurementDataModel } from './measurement_data.model';
import { MeasurementDeviceModel } from './measurement_device.model';
import { SleepDataModel } from './sleep_data.model';

const measured = (...values: string[]) =>
  new MeasurementModel({
    date: '2026-03-05T08:15:00',
    values,
    state: 0,
    dataTypeGroupCode: 'BLP',
    manual: false,
  });

const fever = [[35, 36, 37.5, 38.5]];
const pressure = [
  [80, 90, 140, 180],
  [50, 60, 90, 110],
];

test.each([
  [['34.9'], fever, 'criticallyLow', 2],
  [['35.0'], fever, 'low', 1],
  [['36.0'], fever, 'good', 0],
  [['37.5'], fever, 'good', 0],
  [['37.6'], fever, 'high', 1],
  [['38.5'], fever, 'criticallyHigh', 2],
  [['35.9'], [[null, 36, 37.5, null]], 'criticallyLow', 2],
  [['37.6'], [[null, 36, 37.5, null]], 'criticallyHigh', 2],
  [['97'], [[88, 92, null, null]], 'good', 0],
  [['150', '85'], pressure, 'high', 1],
  [['150', '45'], pressure, 'criticallyLow', 2],
  [['150', '85'], [[null, null, null, null], pressure[1]], 'good', 0],
  [['999'], [[null, null, null, null]], 'good', 0],
  [['999'], [], 'unknown', 0],
  [['999'], [[]], 'unknown', 0],
  [['150'], pressure, 'high', 1],
  [['', 'error'], pressure, 'good', 0],
])('%j among the bounds %j is %s', (values, thresholds, state, number) => {
  expect(measured(...values).getMeasurementStateEnum(thresholds)).toBe(state);
  const reading = new MeasurementDataModel({ date: '', data: values, dataType: [], mac: '' });
  expect(reading.getMeasurementState(thresholds)).toBe(number);
});

test('one value of several is judged by its own bounds', () => {
  expect(measured('120', '95').getMeasurementStateEnum(pressure, 1)).toBe('high');
  expect(measured('120', '95').getMeasurementStateEnum(pressure, 0)).toBe('good');
});

test('the time asleep is rounded once for a stored night, and per part for one that is to be sent', () => {
  const part = (startTime: string, endTime: string) =>
    new SleepDataModel({ startTime, endTime, stage: 'LIGHT' });
  const night = [
    part('2026-03-05 22:00:30', '2026-03-05 23:00:00'),
    part('2026-03-05T23:00:00.000', '2026-03-05T23:30:00.000'),
  ];
  const stored = measured().copyWith({ sleepData: night });
  expect([stored.totalSleepTime, stored.formattedTotalSleepTime]).toEqual([90, '1h 30min']);
  const damaged = ['', null].map((startTime) => ({
    ...part('2026-03-06T05:00:00', '2026-03-06T07:00:00').toJson(),
    startTime,
  }));
  const answer = JSON.stringify({ ...stored.toJson(), sleepData: [...night, ...damaged] });
  expect(MeasurementModel.fromJson(JSON.parse(answer)).totalSleepTime).toBe(90);
  const reading = new MeasurementDataModel({
    date: '',
    data: [],
    dataType: ['SLP'],
    mac: 'API',
    sleepDataList: night,
  });
  expect(reading.totalSleepTime).toBe(89);
  expect(MeasurementDataModel.fromJson(JSON.parse(JSON.stringify(reading))).equals(reading)).toBe(true);
});

test('a reading is stored with all its keys, and read with the usual values for those that are missing', () => {
  const values = { date: '2026-03-05T08:15:30.123', data: ['120'], dataType: ['SYS'], mac: '020000000080' };
  const reading = MeasurementDataModel.fromJson({ ...values, shouldSend: null });
  expect(JSON.stringify(reading)).toBe(
    '{"date":"2026-03-05T08:15:30.123","data":["120"],"dataType":["SYS"],"mac":"020000000080",' +
      '"shouldSend":true,"manual":false,"shouldAddComment":false,"successfullySent":false,' +
      '"comment":null,"sleepDataList":null}',
  );
  expect(() => MeasurementDataModel.fromJson({ ...values, data: [120] })).toThrow('expected a text');
});

test('the log shows neither the PIN nor the key of a device', () => {
  const texts = ['mac', 'serial', 'bltName', 'modelName', 'modelDescription', 'deviceType'];
  const others = ['deviceInterface', 'deviceIdentifier', 'modelImage'];
  const device = MeasurementDeviceModel.fromJson({
    ...Object.fromEntries([...texts, ...others].map((key) => [key, `the ${key}`])),
    ...{ idDevice: 1, validationRequired: false, manual: false, pin: '4711', deviceCode: 'c0ffee' },
  });
  expect(String(device)).toMatch(/^MeasurementDeviceModel\(idDevice: 1, mac: the mac, .*userList: /);
  expect(String(device)).not.toMatch(/4711|c0ffee/);
  expect(device.toJson()).toMatchObject({ pin: '4711', deviceCode: 'c0ffee', dataTypeGroupList: [] });
});
