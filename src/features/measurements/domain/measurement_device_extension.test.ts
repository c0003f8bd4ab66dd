import { expect, test } from 'vitest';
import { MeasurementDeviceModel } from '@/models/measurement_device.model';
import { MeasurementDeviceExtension, type TypedMeasurement } from './measurement_device_extension';
import { StepMeasurementUnit } from './step_measurement_unit';

const texts = { mac: '', serial: '', pin: '', bltName: '', modelDescription: '', modelImage: '' };
const others = { idDevice: 1, deviceType: '', deviceInterface: '', deviceIdentifier: '', manual: true };

const device = (modelName: string) =>
  new MeasurementDeviceModel({ ...texts, ...others, modelName, validationRequired: false });

const type = (modelName: string, typed: Partial<TypedMeasurement>) =>
  MeasurementDeviceExtension.toMeasurementData(device(modelName), {
    values: [],
    date: new Date(2026, 2, 5, 8, 15),
    comment: 'Before breakfast',
    stepUnit: StepMeasurementUnit.steps,
    sleepTime: [new Date(2026, 2, 4, 22, 30), new Date(2026, 2, 5, 6, 45)],
    ...typed,
  });

const { kilometers, minutes } = StepMeasurementUnit;

test.each([
  ['BLP', { values: ['120', '80', null, null] }, ['120', '80'], ['SYS', 'DIAS'], 'Before breakfast'],
  ['GLC', { values: ['98'] }, ['98'], ['BGV'], 'Before breakfast'],
  ['TMP', { values: ['36.6'] }, ['36.6'], ['BTV'], null],
  [
    'NUT',
    { values: ['450', null, ''] },
    ['450', '0', '0', '0'],
    ['CALC', 'FAT', 'CARB', 'PROT'],
    'Before breakfast',
  ],
  ['SC', { values: ['1'] }, ['1.0'], ['BSC'], null],
  ['SC', { values: ['0.4'], stepUnit: kilometers }, ['525.0'], ['BSC'], null],
  ['SC', { values: ['30'], stepUnit: minutes }, ['3000.0'], ['BSC'], null],
])('what is typed for %s with %j is a measurement', (code, typed, data, dataType, comment) => {
  expect(type(code, typed)).toMatchObject({
    date: '2026-03-05T08:15:00.000',
    data,
    dataType,
    comment,
    manual: true,
  });
});

test('a typed night is one part without values', () => {
  const { data, dataType, sleepDataList } = type('SLP', {});
  expect([data, dataType]).toEqual([[], ['LSLP', 'DSLP', 'ASLP']]);
  expect(sleepDataList).toMatchObject([
    { startTime: '2026-03-04 22:30:00', endTime: '2026-03-05 06:45:00', stage: 'SLEEPING' },
  ]);
});

test.each([
  ['BMI', { values: ['24'] }, 'Unsupported device model name BMI'],
  ['FORA_P80', { values: ['120', '80'] }, 'Unsupported device model name FORA_P80'],
  ['BLP', { values: ['120'] }, 'No value of DIAS was typed'],
  ['SC', { values: ['many'] }, '"many" is no number of steps'],
])('%s with %j is refused', (code, typed, message) => {
  expect(() => type(code, typed)).toThrow(message);
});
