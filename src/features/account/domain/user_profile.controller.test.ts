import { beforeEach, expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, phoneAt } from '@/core/testing/demo_session';
import { LoginController } from '@/features/login/domain/login.controller';
import { PatientModel } from '@/models/patient.model';
import { installPlatform } from '@/platform/platform';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { UserProfileScreenController } from './user_profile.controller';

const demo = await demoPlatform();
let phone: TestPlatform;
beforeEach(async () => {
  phone = await phoneAt(demo);
});

async function signIn(username: string) {
  const login = new LoginController();
  login.setUsername(username);
  login.setPassword('sunflower');
  expect(await login.handleSignIn()).toBe(true);
}

test('whoever chooses another profile code goes on under it, and the server reaches them there', async () => {
  await signIn('sofia');
  const controller = new UserProfileScreenController();
  expect(controller.supportedProfiles).toEqual(['FCT', 'USR', 'VOL']);
  controller.setSelectedInstitutionIndex(1);
  expect(controller.selectedInstitution?.name).toBe('Riverside Day Clinic');
  controller.setSelectedProfile('USR');
  expect(controller.selectedInstitution?.name).toBe('Hillside Home Care');
  expect(sessionManager.credentials).toMatchObject({ profile: 'FCT', idInstitution: 12 });

  await controller.saveProfile();
  await expect
    .poll(() => demo.frames.at(-1)?.frame)
    .toMatchObject({ action: 'authentication', authentication: { role: 'USR' } });
  installPlatform(phone.restart());
  await sessionManager.init();
  expect(sessionManager.credentials).toMatchObject({ profile: 'USR', idInstitution: 15 });
  expect(new UserProfileScreenController().selectedInstitution?.name).toBe('Hillside Home Care');
});

test('a choice that a logout has overtaken is not left to the next person', async () => {
  await signIn('sofia');
  const controller = new UserProfileScreenController();
  controller.setSelectedProfile('VOL');
  await sessionManager.logOut();
  await controller.saveProfile();
  expect(sessionManager.credentials.profile).toBeNull();
});

test('a profile code without an institution can be chosen', async () => {
  await signIn('joost');
  const controller = new UserProfileScreenController();
  controller.setSelectedProfile('USR');
  expect(controller.selectedInstitution).toBeUndefined();
  await controller.saveProfile();
  expect(sessionManager.credentials).toMatchObject({ profile: 'USR', idInstitution: 0 });
});

test("a carer sees the patient's profile, whatever becomes known of their own meanwhile", async () => {
  await signIn('marco');
  sessionManager.selectedPatient = new PatientModel({ username: 'anna' });
  const controller = new UserProfileScreenController();
  demo.faults.add({ path: '*/Profile', status: 500, times: 1 });
  await controller.load();
  expect(controller).toMatchObject({ viewState: ViewState.error, userProfile: null });
  sessionManager.updateUserProfile(sessionManager.userProfile!);
  await controller.load();
  expect(controller).toMatchObject({ viewState: ViewState.idle, userProfile: { name: 'Anna Lindqvist' } });
  sessionManager.selectedPatient = null;
});

test('a profile that could not be loaded at the start is shown once it is there', async () => {
  await signIn('anna');
  sessionManager.userProfile = null;
  phone.setNetwork('none');
  const controller = new UserProfileScreenController();
  await controller.load();
  phone.setNetwork('wifi');
  await controller.load();
  expect(controller).toMatchObject({ viewState: ViewState.idle, userProfile: { name: 'Anna Lindqvist' } });
  expect(controller.selectedInstitution?.name).toBe('Rosewood Health Centre');
});
