import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { Application, type Phone } from '../application.ts';

let application: Application;
let phone: Phone;
beforeAll(async () => {
  application = await Application.start();
});
afterAll(() => application?.stop());
beforeEach(() => application.platform.reset());
afterEach(() => phone?.close());

const button = (name: string) => phone.screen.getByRole('button', { name, exact: true });
const heading = (name: string) => phone.screen.getByRole('heading', { name });
const home = () => phone.screen.getByText('Anna Lindqvist');
const isReached = () => application.platform.signal('anna', { action: 'hangedup' });

async function type(digits: string) {
  for (const digit of digits) await button(digit).click();
}

/** The first sign-in leads past the choice of a fast login. */
async function choose(method: string) {
  await phone.signIn('anna');
  await button(method).click();
  await button('Continue').click();
}

test('a PIN set at the first sign-in opens the application from then on, with and without a network', {
  timeout: 60_000,
}, async () => {
  phone = await application.openPhone({ instance: 'Rosewood' });
  await choose('A PIN of 4 digits');
  await type('2580');
  await heading('Confirm your PIN').waitFor();
  await type('2580');
  await button('Remembering medication').click();
  await button('Continue').click();
  await home().waitFor();

  await phone.restart();
  await type('2581');
  await phone.screen.getByText("The PINs don't match.").waitFor();
  await phone.pressBack();
  expect(isReached()).toBe(0);
  await type('2580');
  await home().waitFor();
  await expect.poll(isReached).toBe(1);

  await phone.change({ network: 'none' });
  await phone.restart();
  await type('2580');
  await button('Sign out').waitFor();
  await phone.change({ network: 'wifi' });
  await home().waitFor();
  expect(await phone.everythingKept()).not.toContain('2580');
});

test('a pattern drawn with a finger opens the application', async () => {
  phone = await application.openPhone({ instance: 'Rosewood' });
  const draw = (from: string, to: string) => button(from).dragTo(button(to));
  await choose('A pattern that you draw');
  await draw('Dot 1', 'Dot 9');
  await heading('Confirm your pattern').waitFor();
  await draw('Dot 1', 'Dot 9');
  await button('Help me with everything').click();
  await home().waitFor();

  await phone.restart();
  await draw('Dot 9', 'Dot 1');
  await phone.screen.getByText("The patterns don't match.").waitFor();
  await draw('Dot 1', 'Dot 9');
  await home().waitFor();
});

test('whom the phone does not recognise can sign in with the password', async () => {
  const biometrics = { kinds: ['strong' as const, 'weak' as const], hasScreenLock: true };
  phone = await application.openPhone({
    instance: 'Rosewood',
    surroundings: { biometrics: { ...biometrics, answer: 'recognise' } },
  });
  await choose('Fingerprint or face');
  await button('Help me with everything').click();
  await home().waitFor();
  await phone.restart();
  await home().waitFor();

  await phone.change({ biometrics: { ...biometrics, answer: 'refuse' } });
  await phone.restart();
  await button('Back').click();
  await button('Sign in').waitFor();
  const unregistered = application.platform.received.filter(({ path }) => path.includes('Unregister'));
  expect(unregistered).toHaveLength(1);
  await phone.restart();
  await button('Sign in').waitFor();
});
