import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();

/** The partner's own application opens this one with a login. */
async function openAsPartner(phone: Phone, userId = 'anna') {
  const extras = { userId, userPwd: 'sunflower', instanceName: 'Rosewood', language: 'en' };
  await phone.device.evaluate(
    (device, login) => device.sendIntent({ action: 'QUORLLIFE_AUTHENTICATION', extras: login }),
    extras,
  );
  await phone.text('Everything else happens by itself').waitFor();
}

const measure = (phone: Phone) =>
  phone.device.evaluate(() => {
    window.desk!.devices.find('02:00:00:00:00:80')!.measure({ systolic: 151, diastolic: 95, pulse: 88 });
  });

const closed = (phone: Phone) => expect.poll(() => phone.device.evaluate(({ run }) => run)).toBeNull();

async function expectNobodySignedIn(phone: Phone) {
  await phone.device.evaluate((device) => device.open());
  await phone.top.getByPlaceholder('User name').waitFor();
}

test('the partner’s person measures without a tap, and nobody is signed in afterwards', async () => {
  const phone = await application.openPhone({ as: 'marco' });
  await openAsPartner(phone);
  await measure(phone);
  await phone.text('The measurement was sent.').waitFor();
  await closed(phone);
  const sent = application.platform.data.measurements.slice(-2);
  expect(sent.map(({ username, values }) => [username, ...values])).toEqual([
    ['anna', '151', '95'],
    ['anna', '88'],
  ]);
  await expectNobodySignedIn(phone);
  expect(application.platform.refusals).toEqual([]);
});

test('what hinders measuring is said, and a killed application signs nobody in', async () => {
  const phone = await application.openPhone({ instance: 'Rosewood' });
  await phone.change({ isBluetoothOn: false });
  await openAsPartner(phone);
  await phone.text('Bluetooth is off').waitFor();
  await phone.change({ isBluetoothOn: true });
  application.platform.faults.add({ path: '*/Mhr/Measurements', status: 500 });
  await measure(phone);
  await phone.text("That didn't work").waitFor();
  await phone.device.evaluate((device) => device.close());
  await expectNobodySignedIn(phone);

  // What could not be sent arrives with the next measurement.
  application.platform.faults.clear();
  await openAsPartner(phone);
  await measure(phone);
  await closed(phone);
  expect(application.platform.data.measurements.slice(-2)).toMatchObject([
    { group: 'BLP' },
    { group: 'HBR' },
  ]);
  await openAsPartner(phone);
  await phone.pressBack();
  await closed(phone);
});
