import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { MeasurementModel } from '@/models/measurement.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import { periodAround, TimeFormat } from '../../domain/history/period';
import { SleepDataInfoWidget } from './sleep_data_info.widget';

const { start: startDay, end: endDay } = periodAround(new Date('2026-03-08T12:00'), TimeFormat.week);

const sleepOf = (...measurements: MeasurementModel[]) => (
  <SleepDataInfoWidget
    controller={{ startDay, endDay, measurements } as unknown as MeasurementDetailsController}
  />
);

test('a night that arrives while nothing is shown takes the place of that', async () => {
  await translator.init(supportedLanguages.en);
  const { rerender } = await render(sleepOf());
  await expect.element(page.getByText('Nothing was measured in this time.')).toBeVisible();
  const [startTime, endTime] = ['2026-03-07T23:00:00', '2026-03-08T07:00:00'];
  const night = new MeasurementModel({
    ...{ date: endTime, values: [], state: 0, dataTypeGroupCode: 'SLP', manual: false },
    sleepData: [new SleepDataModel({ startTime, endTime, stage: 'SLEEPING' })],
  });
  await rerender(sleepOf(night));
  await expect.element(page.getByText('from 23:00 to 07:00')).toBeVisible();
});
