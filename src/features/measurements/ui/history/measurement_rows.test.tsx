import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { MeasurementModel } from '@/models/measurement.model';
import { byDay } from '../../domain/history/measured_values';
import { measurementRows } from './measurement_rows';

test('of measurements without a number of their own, a filter shows the right ones', async () => {
  await translator.init(supportedLanguages.en);
  const measured = ['2024-03-10T08:00', '2024-03-09T08:00'].flatMap((date) =>
    ['BLP', 'HBR', 'BLP'].map(
      (dataTypeGroupCode) =>
        new MeasurementModel({ date, values: [], state: 0, dataTypeGroupCode, manual: false }),
    ),
  );
  const rowsOf = (group: string) =>
    measurementRows(
      byDay(measured.filter(({ dataTypeGroupCode }) => dataTypeGroupCode.includes(group))),
      ({ dataTypeGroupCode }) => <i>{dataTypeGroupCode}</i>,
    );
  const { container, rerender } = await render(rowsOf(''));
  const shown = () => [...container.querySelectorAll('i')].map(({ textContent }) => textContent);
  expect(shown()).toHaveLength(6);
  await rerender(rowsOf('HBR'));
  expect(shown()).toEqual(['HBR', 'HBR']);
  await rerender(rowsOf('BLP'));
  expect(shown()).toEqual(['BLP', 'BLP', 'BLP', 'BLP']);
});
