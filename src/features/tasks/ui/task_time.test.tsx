import { setHours, startOfToday, startOfYesterday } from 'date-fns';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { TaskTime } from './task_time';

const [today, yesterday] = [startOfToday(), startOfYesterday()];
const at = (hour: number, day: Date) => setHours(day, hour).toISOString();

test.each([
  [
    'a reminder of last evening among today’s',
    { begin: at(20, yesterday), day: today },
    'Yesterday at 20:00',
  ],
  ['the same among yesterday’s', { begin: at(20, yesterday), day: yesterday }, '20:00'],
  ['its details', { begin: at(20, yesterday), end: at(20, today) }, 'Yesterday at 20:00 - Today at 20:00'],
  ['what is over the same evening', { begin: at(20, today), end: at(21, today) }, '20:00 - 21:00'],
])('the day is named where the hour would pass for another: %s', async (_, times, shown) => {
  await translator.init(supportedLanguages.en);
  const { container } = await render(<TaskTime {...times} executed={false} />);
  expect(container.textContent).toBe(shown);
});
