import { beforeEach, expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();
let phone: Phone;
beforeEach(async () => {
  phone = await application.openPhone({ as: 'oscar' });
});

const toggle = (name: RegExp) => phone.top.getByRole('switch', { name });

async function openSyncPage() {
  await phone.button(/^Menu/).click();
  await phone.button('Settings').click();
  await phone.button('Health data and watch').click();
}

async function openMeasuring() {
  await phone.button('Add something').click();
  await phone.button('Take a measurement').click();
}

/** What the server holds from the health stores of the phone. */
const arrived = () =>
  application.platform.data.measurements
    .filter(({ mac }) => mac === 'API')
    .map(({ group, values, sleepData }) => `${group} ${sleepData?.length ?? values.join('/')}`)
    .sort();

test('what other applications have measured is offered, kept for the next visit, and arrives once', async () => {
  await phone.device.evaluate(({ health }) => {
    health.healthConnect.records.length = 0;
    health.googleFit.points.length = 0;
    health.googleFit.steps.length = 0;
    health.weigh(68.9);
    health.sleep();
    health.walkSteps(3000);
  });
  await openSyncPage();
  for (const store of [/^Google Fit/, /^Health Connect/]) {
    await toggle(store).click();
    await phone.button('Continue').click();
    await expect.poll(() => toggle(store).isChecked()).toBe(true);
  }
  for (let page = 0; page < 3; page += 1) await phone.pressBack();

  await openMeasuring();
  await phone.text('3000').waitFor();
  await phone.pressBack();
  await phone.device.evaluate(({ health }) => health.walkSteps(500));
  await openMeasuring();
  await phone.text('3500').waitFor();
  await phone.text('68.9').waitFor();
  await phone.text('From Health Connect').waitFor();
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.text('The measurements were sent.').waitFor();
  await phone.top.getByTestId('home').waitFor();

  await phone.device.evaluate(({ health }) => health.walkSteps(250));
  await openMeasuring();
  await phone.text('250').waitFor();
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.top.getByTestId('home').waitFor();
  expect(arrived()).toEqual(['SC 250', 'SC 3500', 'SLP 6', 'WGT 68.9']);
  expect(application.platform.refusals).toEqual([]);
});

test('the watch gets the session, and a phone without stores or watch says so', async () => {
  await openSyncPage();
  await phone.button('Sign in on your watch now').click();
  await phone.text('Your watch can sign in now.').waitFor();
  await phone.text('Your watch can sign in now.').waitFor({ state: 'hidden' });
  expect(await phone.device.evaluate(({ watch }) => watch.items.map(({ data }) => data.username))).toEqual([
    'oscar',
  ]);

  await phone.device.evaluate(({ health, watch }) => {
    Object.assign(health.googleFit, { isInstalled: false });
    Object.assign(health.healthConnect, { isInstalled: false });
    Object.assign(watch, { isPaired: false });
  });
  await phone.pressBack();
  await phone.button('Health data and watch').click();
  await phone.text('This device has neither').waitFor();
  await phone.button('Sign in on your watch now').click();
  await phone.text("can't share anything with a watch").waitFor();
});

test('a phone that is too old for Health Connect says so in place of its switch', async () => {
  await phone.change({ androidRelease: '8.1.0' });
  await phone.restart();
  await openSyncPage();
  await phone.button('Why is this not possible?').click();
  await phone.text('Health Connect needs Android 9').waitFor();
  await phone.button('Close').click();
  expect(await toggle(/^Health Connect/).count()).toBe(0);
});
