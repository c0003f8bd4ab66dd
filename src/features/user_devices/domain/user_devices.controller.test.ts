import { afterEach, expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { PatientModel } from '@/models/patient.model';
import { UserDevicesController } from './user_devices.controller';

const demo = await demoPlatform();
afterEach(() => {
  sessionManager.selectedPatient = null;
});

async function load() {
  const controller = new UserDevicesController();
  await expect.poll(() => controller.viewState).not.toBe(ViewState.busy);
  return controller;
}

test('a patient without a user name never gets the carer’s devices', async () => {
  await signedInPhoneAt(demo, 'marco');
  expect((await load()).devices).not.toEqual([]);
  sessionManager.selectedPatient = new PatientModel({ idEntity: 1001 });
  expect(await load()).toMatchObject({ viewState: ViewState.error, devices: [] });
});
