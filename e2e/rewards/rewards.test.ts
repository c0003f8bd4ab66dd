import { expect, test } from 'vitest';
import { startApplication } from '../start_application.ts';

const application = await startApplication();

test('a patient looks at their coins, the levels of a badge and the badges of a week', async () => {
  const phone = await application.openPhone({ as: 'anna' });
  await phone.top.getByRole('tab', { name: 'Rewards' }).click();
  await phone.text('325', { exact: true }).waitFor();
  // The pictures come from the rewards' own server, which doesn't learn who looks at them.
  const picture = phone.top.locator('img').first();
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(200);
  const pictures = application.platform.received.filter(({ path }) => path.endsWith('.png'));
  expect(new Set(pictures.map(({ user }) => user))).toEqual(new Set([null]));

  await phone.button(/^See all/).click();
  await phone.button(/^Steady hand/).click();
  await phone.text('Level: 3').waitFor();
  await phone.text('Progress: 15 / 25').waitFor();
  await phone.pressBack();
  await phone.pressBack();

  await phone.button(/^Measurements/).click();
  await phone.text('Progress: 5 / 6').waitFor();
  await phone.text('Yearly badge').click();
  await phone.text('Measure on 292 days out of 365.').waitFor();
  expect(await phone.text('Progress: 5 / 6').isVisible()).toBe(false);
  expect(application.platform.refusals).toEqual([]);
});
