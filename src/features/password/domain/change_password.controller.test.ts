import { beforeEach, expect, test } from 'vitest';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { ChangePasswordController } from './change_password.controller';

const demo = await demoPlatform();
beforeEach(() => signedInPhoneAt(demo, 'rui'));

const typeNew = (controller: ChangePasswordController, password: string, confirmation = password) => {
  controller.setNewPassword(password);
  controller.setConfirmation(confirmation);
};
const storedPassword = () => demo.data.account('rui')?.password;

test('after a sign-in nobody is asked for the password that they have just typed', async () => {
  const controller = new ChangePasswordController('sunflower', true);
  expect(controller.asksForCurrentPassword).toBe(false);
  typeNew(controller, 'Daffodil-1');
  expect(controller.canChangePassword).toBe(true);
  expect(await controller.changePassword()).toMatchObject({ success: true });
  expect(storedPassword()).toBe('Daffodil-1');
});

test('after a restart, or when the server refuses the one at hand, the current password is asked for', async () => {
  expect(new ChangePasswordController('', true).asksForCurrentPassword).toBe(true);

  const controller = new ChangePasswordController('outdated', true);
  typeNew(controller, 'Daffodil-1');
  expect(await controller.changePassword()).toMatchObject({ success: false });
  expect(controller).toMatchObject({
    asksForCurrentPassword: true,
    isCurrentPasswordWrong: true,
    currentPassword: '',
    canChangePassword: false,
  });
  controller.setCurrentPassword('sunflower');
  expect(controller.isCurrentPasswordWrong).toBe(false);
  expect(await controller.changePassword()).toMatchObject({ success: true });
});

test('two different passwords never reach the server', async () => {
  const controller = new ChangePasswordController('sunflower', false);
  typeNew(controller, 'Daffodil-1', 'Daffodil-2');
  expect(await controller.changePassword()).toMatchObject({ success: false });
  expect(controller.canChangePassword).toBe(false);
  expect(storedPassword()).toBe('sunflower');
  controller.setConfirmation('Daffodil-1');
  expect(controller.canChangePassword).toBe(true);
});

test('rules that arrive late are applied to what has been typed before', async () => {
  const controller = new ChangePasswordController('sunflower', false);
  typeNew(controller, 'Daffod-1');
  expect(controller.canChangePassword).toBe(true);
  const rules = { enforceStrongPassword: true, requiredMinimumCharsStrongPass: 12 };
  demo.faults.add({ path: '*/Password', status: 200, body: rules });
  await controller.passwordServiceRequirements();
  expect(controller).toMatchObject({ strength: 'strongest', canChangePassword: false });
  typeNew(controller, 'Daffodils-12');
  expect(controller.canChangePassword).toBe(true);
});

test('without the rules the server alone judges, and without its answer nothing has changed', async () => {
  const controller = new ChangePasswordController('sunflower', false);
  demo.faults.add({ path: '*/Password', drop: 'before' });
  await controller.passwordServiceRequirements();
  typeNew(controller, 'tulip');
  expect(controller.canChangePassword).toBe(true);
  expect(await controller.changePassword()).toBeNull();
  demo.faults.clear();
  expect(await controller.changePassword()).toMatchObject({ message: 'The new password is too weak' });
  expect(storedPassword()).toBe('sunflower');
});

test('a password that the server has taken without an answer counts as changed at the next try', async () => {
  const controller = new ChangePasswordController('sunflower', true);
  typeNew(controller, 'Daffodil-1');
  demo.faults.add({ path: '*/Password', drop: 'after', times: 1 });
  expect(await controller.changePassword()).toBeNull();
  expect(await controller.changePassword()).toMatchObject({ success: true });
  expect(storedPassword()).toBe('Daffodil-1');

  const another = new ChangePasswordController('guessed', false);
  typeNew(another, 'Tulip-2023');
  demo.faults.add({ path: '*/Password', drop: 'before', times: 1 });
  expect(await another.changePassword()).toBeNull();
  expect(await another.changePassword()).toMatchObject({ success: false });
  expect(another.isCurrentPasswordWrong).toBe(true);
});
