import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();

/** Somebody who has switched Google Fit on, on a phone that has recorded nothing yet. */
async function openPhone() {
  application.platform.data.account('oscar')!.healthPreferences.googleFitSync = true;
  const phone = await application.openPhone({ as: 'oscar' });
  await phone.device.evaluate(({ health }) => {
    health.googleFit.activities.length = 0;
  });
  return phone;
}

async function openAdding(phone: Phone) {
  await phone.button('Add something').click();
  await phone.button('Add exercise').click();
}

const sentKinds = () =>
  application.platform.data.recordedActivities
    .filter(({ username }) => username === 'oscar')
    .map(({ type }) => type);

test('a walk is ticked and sent, and stands in the tab', async () => {
  const phone = await openPhone();
  await phone.top.getByRole('tab', { name: 'Exercise' }).click();
  await phone.text('No new exercise').waitFor();
  await phone.device.evaluate(({ health }) => {
    health.walk(45);
    health.walk(30);
  });
  await openAdding(phone);
  await phone.top.getByRole('checkbox', { name: /45 min/ }).click();
  await phone.button('Send').click();
  await phone.text('Your exercise was sent.').waitFor();
  await phone.top.getByTestId('home').waitFor();
  await phone.text('30 min').waitFor();
  expect(await phone.text('45 min').count()).toBe(0);
  expect(sentKinds()).toEqual(['WALKING']);
  expect(application.platform.refusals).toEqual([]);
});

test('an exercise that is being recorded can be ended after a restart, and without a network', async () => {
  const phone = await openPhone();
  await openAdding(phone);
  await phone.button('Start').click();
  await phone.button('OK').click();
  await phone.text('Your phone is recording your exercise: Archery').waitFor();
  await phone.pressBack();
  await phone.restart();
  await phone.top.getByTestId('home').waitFor();

  await phone.change({ network: 'none' });
  await openAdding(phone);
  await phone.button('Stop').click();
  await phone.button('Start').waitFor();
  await phone.change({ network: 'wifi' });
  await phone.top.getByRole('checkbox', { name: /Archery/ }).waitFor();
  await phone.button('Send').click();
  await phone.text('Your exercise was sent.').waitFor();
  expect(sentKinds()).toEqual(['ARCHERY']);
});
