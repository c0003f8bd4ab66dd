import { expect, test } from 'vitest';
import { readyPushes } from '../../simulator/phone/ready_pushes.ts';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();
let phone: Phone;

const home = () => phone.top.getByTestId('home').waitFor();
/** Whether the server can announce a call to her. */
const canReachAnna = () => application.platform.signal('anna', { action: 'hangedup' }) === 1;

test('a required update stands before everything', async () => {
  phone = await application.openPhone({ instance: 'Rosewood', surroundings: { version: '0.7.0' } });
  await phone.button('Update now').click();
  await phone.pressBack();
  const openedUrls = () => phone.device.evaluate((device) => device.openedUrls);
  await expect.poll(openedUrls).toEqual(['https://store.example/kelvora']);
  expect(await phone.button('Later').count()).toBe(0);
  expect(await phone.button('Sign in').count()).toBe(0);
});

test('a recommended update can be put off three times', async () => {
  phone = await application.openPhone({ instance: 'Rosewood', surroundings: { version: '0.9.0' } });
  for (let start = 1; start <= 3; start += 1) {
    await phone.button('Later').click();
    await phone.button('Sign in').waitFor();
    await phone.restart();
  }
  await phone.button('Sign in').waitFor();
  expect(await phone.button('Later').count()).toBe(0);
});

test('a stored session opens home, and reaches the server with a renewed token', async () => {
  phone = await application.openPhone({ as: 'anna' });
  application.platform.expireTokens();
  await phone.restart();
  await home();
  await expect.poll(canReachAnna).toBe(true);
});

test('a session that the server has ended leads to the login, with the name filled in', async () => {
  phone = await application.openPhone({ as: 'anna' });
  application.platform.expireTokens();
  application.platform.refuseRefresh();
  await phone.restart();
  await phone.button('Sign in').waitFor();
  expect(await phone.screen.getByLabel('User name').inputValue()).toBe('anna');
});

test('without a network home opens all the same, and new terms are accepted when there is one again', async () => {
  phone = await application.openPhone({ as: 'anna' });
  await phone.change({ network: 'none' });
  await phone.restart();
  await home();
  application.platform.data.account('anna')!.termsAccepted = false;
  await phone.change({ network: 'mobile' });
  await phone.button('I accept').click();
  await home();
  await expect.poll(canReachAnna).toBe(true);
});

test('an error of the server leads past no terms, and home follows once there are some', async () => {
  phone = await application.openPhone({ as: 'anna' });
  application.platform.faults.add({ path: '*/Consent', status: 500 });
  await phone.restart();
  await phone.button('Try again').waitFor();
  application.platform.faults.clear();
  await phone.button('Try again').click();
  await home();
});

test('the server reaches a person who answers a call before the fast login, but home opens only after it', async () => {
  phone = await application.openPhone({ instance: 'Rosewood' });
  await phone.signIn('anna');
  await phone.button('A PIN of 4 digits').click();
  await phone.button('Continue').click();
  await phone.typePin('2468');
  await phone.screen.getByText('Confirm with your PIN').waitFor();
  await phone.typePin('2468');
  await phone.button('Help me with everything').click();
  await home();

  await phone.device.evaluate((device, call) => device.launchWithPush(call), readyPushes['Incoming call']());
  await phone.button('Decline').waitFor();
  // The caller hangs up.
  await expect.poll(canReachAnna).toBe(true);
  await phone.screen.getByText('The call has ended').waitFor();
  await phone.pressBack();
  await phone.screen.getByText('Confirm with your PIN').waitFor();
  await phone.typePin('2468');
  await home();
});
