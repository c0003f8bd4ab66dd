import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { register } from '@/core/injection/get_it';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementModel } from '@/models/measurement.model';
import { MeasurementDeviceModel } from '@/models/measurement_device.model';
import { PatientModel } from '@/models/patient.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import type { MeasurementsRepository } from '../data/measurements.repository';
import { MeasurementController } from '../domain/measurement.controller';
import { HealthTab } from './health_tab';

afterEach(() => {
  sessionManager.selectedPatient = null;
});

/** The tab of a signed-in patient, once the server has answered. */
async function showTab(answers: Partial<Record<keyof MeasurementsRepository, unknown>>) {
  installPlatform(testPlatform());
  await translator.init(supportedLanguages.en);
  sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'anna', profile: 'USR' });
  const all = {
    getLastMeasurements: [],
    getMeasurementThresholds: [],
    getMeasurementDevices: [],
    ...answers,
  };
  const repository = Object.fromEntries(
    Object.entries(all).map(([name, answer]) => [name, async () => answer]),
  );
  register(
    MeasurementController,
    () => new MeasurementController(repository as unknown as MeasurementsRepository),
  );
  await render(<HealthTab />);
}

const device = MeasurementDeviceModel.prototype;
const measurement = (values: Partial<MeasurementModel>) =>
  new MeasurementModel({
    date: '2026-03-07T08:05:00',
    values: [],
    state: 0,
    dataTypeGroupCode: 'WGT',
    manual: false,
    ...values,
  });

test.each([
  ['with a device', { getMeasurementDevices: [device] }, /Take your first one/, 1],
  ['without a device', {}, /Ask your care team for a device/, 0],
])('who has not measured yet, %s, is told how to begin', async (_, answers, text, buttons) => {
  await showTab(answers);
  await expect.element(page.getByText(text)).toBeVisible();
  expect(page.getByRole('button', { name: 'Take a measurement' }).elements()).toHaveLength(buttons);
});

test('a carer reads that the patient has not measured yet', async () => {
  sessionManager.selectedPatient = new PatientModel({ username: 'henk' });
  await showTab({});
  await expect.element(page.getByText('This patient has no measurements yet.')).toBeVisible();
});

test('without the bounds no value is shown as if it had been judged', async () => {
  await showTab({ getLastMeasurements: [measurement({})], getMeasurementThresholds: null });
  await expect.element(page.getByText("That didn't work.")).toBeVisible();
  expect(page.getByRole('listitem').elements()).toEqual([]);
});

test('a dangerous value is called too low or too high, as everywhere else', async () => {
  await showTab({
    getLastMeasurements: [measurement({ values: ['52.0'], state: 2, dataTypeGroupCode: 'GLC' })],
    getMeasurementThresholds: [{ dataType: 'BGV', thresholds: [60, 70, 140, 180] }],
  });
  await expect.element(page.getByText('Very low')).toBeVisible();
});

test('a card shows what there is of its measurement', async () => {
  const asleep = { startTime: '2026-03-06T23:00:00', endTime: '2026-03-07T06:30:00', stage: 'DEEP' };
  await showTab({
    getLastMeasurements: [
      measurement({ values: ['70.0'], unit: 'kg', fullDate: '7/3/2026' }),
      measurement({
        name: 'Night',
        dataTypeGroupCode: 'SLP',
        unit: 'h',
        sleepData: [new SleepDataModel(asleep)],
      }),
      measurement({ name: 'Meal', dataTypeGroupCode: 'NUT', values: ['1', '2', '3', '4'], state: 1 }),
    ],
  });
  await expect.element(page.getByRole('list')).toBeVisible();
  const at = ' - 7/3/2026 at 08:05';
  expect(
    page
      .getByRole('listitem')
      .elements()
      .map((card) => card.textContent),
  ).toEqual([`Weight70 kg${at}`, `Night7h 30min${at}`, `MealAttention1${at}`]);
});
