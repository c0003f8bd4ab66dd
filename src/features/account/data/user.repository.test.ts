import { expect, test } from 'vitest';
import { demoPlatform, phoneAt, signedInPhoneAt } from '@/core/testing/demo_session';
import { PasswordRecoveryMethod } from '@/models/password_recovery_method';
import { UserRepository } from './user.repository';

const demo = await demoPlatform();
const users = new UserRepository();

test('a profile is read, and changed only as far as the server allows it', async () => {
  await signedInPhoneAt(demo, 'anna');
  expect(await users.getRequirementParameters('anna')).toContain('email');
  expect(await users.editUserProfile({ email: '' })).toBe(false);
  expect(
    await users.editUserProfile({ email: 'anna@post.example', address: '1 Mill Lane', idHouse: 8001 }),
  ).toBe(true);
  const profile = await users.getUserProfileByUsername('anna');
  expect(profile).toMatchObject({ email: 'anna@post.example', address: '1 Mill Lane', isSupported: true });
  expect(await users.getMedicSpecialityList()).toContain('Cardiology');
});

test('a password is changed by who knows the old one', async () => {
  const phone = await signedInPhoneAt(demo, 'rui');
  expect(await users.shouldChangePassword()).toMatchObject({
    passwordChange: true,
    enforceStrongPassword: true,
  });
  expect(await users.changePassword('guessed', 'Daffodil & 1')).toMatchObject({ success: false });
  expect(await users.changePassword('sunflower', 'Daffodil & 1')).toMatchObject({ success: true });
  expect(demo.data.account('rui')?.password).toBe('Daffodil & 1');
  expect(await phone.logFile.readAll()).not.toContain('Daffodil');
});

test('the terms are accepted once the server says so', async () => {
  await signedInPhoneAt(demo, 'clara');
  expect(await users.getTermsOfUse()).toMatchObject({ accepted: false });
  demo.faults.add({ path: '*/Consent', status: 500, times: 1 });
  expect(await users.acceptTermsOfUse()).toBeNull();
  expect(await users.acceptTermsOfUse()).toBe(true);
  expect(await users.getTermsOfUse()).toMatchObject({ accepted: true });
});

test.each([
  [null, 'unread'],
  [false, 'unread'],
  [true, 'enough'],
])('terms without their text, accepted: %s, are %s', async (accepted, expected) => {
  await signedInPhoneAt(demo, 'clara');
  demo.faults.add({ path: '*/Consent', status: 200, body: { accepted, consent: null } });
  expect((await users.getTermsOfUse()) === null ? 'unread' : 'enough').toBe(expected);
});

test.each([
  [PasswordRecoveryMethod.email, 'EMAIL'],
  [PasswordRecoveryMethod.sms, 'SMS'],
])('a forgotten password is replaced by %s', async (method, channel) => {
  await phoneAt(demo);
  expect(await users.recoverPassword(method, 'anna')).toBe(true);
  expect(demo.data.messages).toMatchObject([{ username: 'anna', method: channel }]);
  expect(await users.recoverPassword(method, 'nobody')).toBe(false);
});
