import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();
let phone: Phone;

const enter = (label: string, text: string) => phone.screen.getByLabel(label, { exact: true }).fill(text);

test('the whole first way in, after which no password is kept anywhere', async () => {
  const { platform } = application;
  phone = await application.openPhone();
  await phone.button('OK').click();
  await enter('User name', 'rui');
  await enter('Password', 'sunflower');
  await phone.button('Sign in').click();

  await phone.button('I accept').click();
  await expect.poll(() => platform.data.account('rui')).toMatchObject({ termsAccepted: true });

  await enter('New password', 'Daffodil & 1');
  await enter('New password again', 'Daffodil & 1');
  await phone.button('Save').click();

  await phone.button('A PIN of 4 digits').click();
  await phone.button('Continue').click();
  await phone.typePin('2468');
  await phone.screen.getByText('Confirm with your PIN').waitFor();
  await phone.typePin('2468');

  await phone.button('Taking measurements').click();
  await phone.button('Continue').click();
  await phone.top.getByTestId('home').waitFor();

  expect(platform.data.account('rui')?.password).toBe('Daffodil & 1');
  const kept = await phone.everythingKept();
  expect(kept).toContain('takeMeasurements');
  for (const secret of ['sunflower', 'Daffodil', '2468']) expect(kept).not.toContain(secret);
});

test('a captcha comes back until it is answered; then the sign-in goes on', async () => {
  phone = await application.openPhone({ instance: 'Rosewood' });
  await phone.signIn('henk');
  const captcha = phone.top.frameLocator('iframe').frameLocator('iframe').getByRole('button');
  await captcha.waitFor();
  await phone.pressBack();
  await enter('Password', 'sunflower ');
  await captcha.waitFor();
  await phone.button('Close').click();
  await enter('Password', 'sunflower');
  await captcha.click();
  await phone.screen.getByText('Thank you. Now sign in.').waitFor();
  await phone.top.getByLabel('Password', { exact: true }).press('Enter');
  await phone.screen.getByText('A quicker way in').waitFor();
});
