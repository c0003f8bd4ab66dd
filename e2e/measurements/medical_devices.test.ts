import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const glucoseMeter = '02:00:00:00:0D:30';
const band = '02:00:00:00:0B:A3';
const bandWithKey = '02:00:00:00:0B:A8';
const scale = '02:00:00:00:BC:52';

const application = await startApplication();
let phone: Phone;

const measure = (remoteId: string, reading = {}) =>
  phone.device.evaluate((_, [id, values]) => window.desk.devices.find(id)!.measure(values), [
    remoteId,
    reading,
  ] as const);

async function openScreen() {
  await phone.button('Add something').click();
  await phone.button('Take a measurement').click();
}

test('what devices keep is taken over once', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await openScreen();
  await measure(glucoseMeter, { glucose: 143 });
  await measure(scale, { weight: 69.3 });
  await phone.text('143').waitFor();
  await phone.text('69.3').waitFor();
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.top.getByTestId('home').waitFor();
  expect(application.platform.data.measurements.slice(-2).map(({ values }) => values)).toEqual(
    expect.arrayContaining([['143'], ['69.30']]),
  );

  await openScreen();
  await phone.device.evaluate((_, id) => window.desk.devices.find(id)!.switchOn(), glucoseMeter);
  await phone.text('The device has no new measurements.').waitFor();
});

test('a fitness band tells of the night once its wearer has tapped it', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await openScreen();
  await measure(band, { sleep: 420, steps: 660, pulse: 71 });
  await phone.text('Tap your band to confirm the connection.').waitFor();
  await phone.text('Sleep').waitFor();
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.top.getByTestId('home').waitFor();
  const sent = application.platform.data.measurements.slice(-14).map(({ values }) => values);
  expect(sent).toEqual(expect.arrayContaining([['71.0'], ['121'], ['138', '279', '0']]));
});

test('two bands that agree on keys of their own tell their nights side by side', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await openScreen();
  const nights = { '02:00:00:00:0B:A6': 426, '02:00:00:00:0B:A7': 125 };
  for (const [address, sleep] of Object.entries(nights)) await measure(address, { sleep, steps: 0 });
  for (const night of ['7h 6min', '2h 5min']) {
    await phone.text(night).waitFor();
  }
});

test('a fitness band whose key the server knows tells the night stage by stage', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await openScreen();
  await measure(bandWithKey, { sleep: 60, steps: 600, pulse: 71, oxygen: 98 });
  await phone.text('98').waitFor();
  // It doesn't hide what was measured on purpose.
  await measure(scale, { weight: 69.3 });
  await phone.text('69.3').waitFor();
  expect(await phone.top.locator('label').first().innerText()).toContain('69.3');
  await phone.button('Next').click();
  await phone.button('Send').click();
  await phone.top.getByTestId('home').waitFor();
  const sent = application.platform.data.measurements.slice(-20);
  const night = sent.find(({ sleepData }) => sleepData);
  expect(night?.sleepData?.map(({ stage }) => stage)).toEqual(['LIGHT', 'DEEP']);
  expect(sent.map(({ values }) => values)).toEqual(expect.arrayContaining([['71'], ['98']]));
});
