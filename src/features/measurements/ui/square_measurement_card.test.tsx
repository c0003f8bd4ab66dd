import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { MeasurementModel } from '@/models/measurement.model';
import type { ValueBounds } from '@/models/measurement_value_state';
import type { MeasurementController } from '../domain/measurement.controller';
import { SquareMeasurementCard } from './square_measurement_card';

const measurementOf = (values: Partial<MeasurementModel>) =>
  new MeasurementModel({
    ...{ date: '', name: 'Some measure', values: [], state: 0, dataTypeGroupCode: 'WGT', manual: false },
    ...values,
  });
const controllerWith = (thresholds: readonly ValueBounds[]) =>
  ({ getThresholdsByDataType: () => thresholds }) as unknown as MeasurementController;

test.each([
  ['both pressures', { dataTypeGroupCode: 'BLP', values: ['128.0', '85.0'], unit: 'mmHg' }, '12885mmHg'],
  [
    'a long value without its decimals',
    { dataTypeGroupCode: 'GLC', values: ['104.45'], unit: 'mg/dL' },
    '104mg/dL',
  ],
  ['the tenths of a weight', { values: ['101.95'], unit: 'kg' }, '101.9kg'],
  ['a short value as it is', { values: ['36.5'], unit: 'ºC' }, '36.5ºC'],
  ['a value without the zeros at its end', { values: ['69.30'], unit: 'kg' }, '69.3kg'],
  ['the tenths of a fever', { dataTypeGroupCode: 'TMP', values: ['38.90'], unit: 'ºC' }, '38.9ºC'],
  ['no more than these', { dataTypeGroupCode: 'TMP', values: ['37.95'], unit: 'ºC' }, '37.9ºC'],
  ['what is no number as it came', { dataTypeGroupCode: 'HBR', values: ['--'], unit: 'bpm' }, '--bpm'],
  ['the time asleep', { dataTypeGroupCode: 'SLP', values: ['138', '279.0', '20'] }, '6h 57min'],
  [
    'a heart rate without a fraction',
    { dataTypeGroupCode: 'HBR', values: ['70.80327868852459'], unit: 'bpm' },
    '71bpm',
  ],
  ['nothing of a measurement without values', { values: [] }, '--'],
])('a card shows %s', async (_, measurement, expected) => {
  await translator.init(supportedLanguages.en);
  const controller = controllerWith([]);
  const { container } = await render(
    <SquareMeasurementCard measurement={measurementOf(measurement)} measurementController={controller} />,
  );
  expect(container.textContent).toBe(`${expected}Some measureGood`);
});

test('a card judges by the bounds of the patient, and without any as the server does', async () => {
  await translator.init(supportedLanguages.en);
  const measurement = measurementOf({ values: ['190'], state: 2 });
  const screen = await render(
    <SquareMeasurementCard
      measurement={measurement}
      measurementController={controllerWith([[80, 90, 140, 180]])}
    />,
  );
  await expect.element(page.getByText('Very high')).toBeVisible();
  await screen.rerender(
    <SquareMeasurementCard measurement={measurement} measurementController={controllerWith([])} />,
  );
  await expect.element(page.getByText('Critical')).toBeVisible();
});

test('what is no number is judged by the server alone', async () => {
  await translator.init(supportedLanguages.en);
  const { container } = await render(
    <SquareMeasurementCard
      measurement={measurementOf({
        dataTypeGroupCode: 'HBR',
        name: null,
        values: [''],
        unit: 'bpm',
        state: 2,
      })}
      measurementController={controllerWith([[40, 50, 100, 130]])}
    />,
  );
  expect(container.textContent).toBe('-bpmHeart rateCritical');
});
