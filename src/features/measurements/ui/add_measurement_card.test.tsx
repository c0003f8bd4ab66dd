import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { getIt } from '@/core/injection/get_it';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { AddMeasurementController } from '../domain/add_measurement.controller';
import { AddMeasurementCard } from './add_measurement_card.widget';

const pressure = ['SYS', 'DIAS'];
const night = ['LSLP', 'DSLP', 'ASLP'];
const bounds = [{ dataType: 'SYS', thresholds: [80, 90, 140, 180] }];

test.each([
  [
    'nothing yet of a dangerous value',
    null,
    pressure,
    ['210', '125'],
    '210/125',
    'text-dark-blue',
    'Blood pressure',
  ],
  [
    'how dangerous it is',
    bounds,
    pressure,
    ['210', '125'],
    '210/125',
    'text-alert',
    'Blood pressureVery high',
  ],
  [
    'good for a value without limits',
    [],
    pressure,
    ['210', '125'],
    '210/125',
    'text-readable-green',
    'Blood pressure',
  ],
  ['good for a night', null, night, ['300', '90', '20'], '6h 30min', 'text-readable-green', 'Sleep'],
])(
  'as far as the limits are known, colour and words say %s',
  async (_, thresholds, dataType, data, shown, color, heading) => {
    installPlatform(testPlatform());
    await translator.init(supportedLanguages.en);
    vi.spyOn(getIt(AddMeasurementController), 'thresholds', 'get').mockReturnValue(thresholds);
    const measurement = new MeasurementDataModel({ date: '2026-03-05T08:00', data, dataType, mac: '' });
    await render(<AddMeasurementCard measurement={measurement} selected onTap={() => {}} />);
    await expect
      .element(page.getByText(heading.slice(0, 5)).element().parentElement!)
      .toHaveTextContent(heading);
    await expect.element(page.getByText(shown).element().parentElement!).toHaveClass(color);
  },
);
