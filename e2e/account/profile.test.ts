import { expect, test } from 'vitest';
import type { Phone } from '../application.ts';
import { startApplication } from '../start_application.ts';

const application = await startApplication();
let phone: Phone;

test('a refused profile stays on the screen, and is shown once the server has taken it', async () => {
  const { faults, data } = application.platform;
  phone = await application.openPhone({ as: 'ivy' });
  await phone.button(/^Menu/).click();
  await phone.button('Your profile').click();
  await phone.button('Edit profile').click();
  const emergencyPhone = phone.screen.getByRole('textbox', { name: 'Emergency contact' });
  await emergencyPhone.fill('93400');
  await phone.screen.getByText('Please write 9 to 14 digits').waitFor();
  expect(await phone.button('Save').isEnabled()).toBe(false);
  await emergencyPhone.fill('934000111');
  await phone.button(/^Date of birth/).click();
  await phone.screen.getByRole('listbox', { name: 'Year' }).press('ArrowUp');
  await phone.screen.getByRole('dialog').getByRole('button', { name: 'OK' }).click();
  await phone.button('Date of birth 14-03-1952').waitFor();

  faults.add({ path: '*/Profile', method: 'PUT', status: 500, times: 1 });
  await phone.button('Save').click();
  await phone.screen.getByText("Your profile couldn't be saved.").waitFor();
  await phone.button('Save').click();
  await phone.screen.getByText('Your profile is saved.').waitFor();
  await phone.screen.getByText('14-03-1952 |').waitFor();
  await phone.screen.getByText('934000111').waitFor();
  expect(data.account('ivy')?.profile).toMatchObject({ dateOfBirth: '1952-03-14' });
});

test('who is carer and patient turns from one into the other by leaving their profile', async () => {
  application.platform.data.account('sofia')!.featurePreferences.passiveModePreferenceSync = true;
  phone = await application.openPhone({ as: 'sofia' });
  const health = phone.top.getByRole('tab', { name: 'Health' });
  expect(await health.count()).toBe(0);
  await phone.button(/^Menu/).click();
  await phone.button('Your profile').click();
  await phone.button('Patient').click();
  await phone.screen.getByText('Hillside Home Care').waitFor();
  await phone.pressBack();
  await phone.pressBack();
  // A carer isn't asked this, and nobody on their way back through the menu.
  await phone.text('Your devices are not being read in the background').waitFor();
  await phone.button('No').click();
  await health.waitFor();
  await expect
    .poll(() => application.platform.received.at(-1)?.fields)
    .toMatchObject({ profile: 'USR', idInstitution: '[15]' });
});
