import { expect } from 'vitest';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { type BaseController, ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { PatientModel } from '@/models/patient.model';
import type { DemoPlatform } from '../../../demo/server';
import { signedInPhoneAt } from './demo_session';

/** A fresh phone on which somebody looks at their own record, or a carer at that of a patient. */
export async function openRecord(demo: DemoPlatform, username: string, patient?: string) {
  const phone = await signedInPhoneAt(demo, username);
  connectivityManager.init();
  const account = patient && demo.data.account(patient);
  sessionManager.selectedPatient = account
    ? new PatientModel({ username: patient, idEntity: account.idEntity })
    : null;
  return phone;
}

export async function loaded<C extends BaseController>(controller: C) {
  await expect.poll(() => controller.viewState).not.toBe(ViewState.busy);
  return controller;
}
