import { beforeEach, expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { PatientModel } from '@/models/patient.model';
import { measuredPatientId } from '../measured_patient';
import { GimaPdfController } from './gima_pdf.controller';

const [anna, henk, stranger] = [1001, 1006, 4711];

const demo = await demoPlatform();
beforeEach(() => {
  sessionManager.selectedPatient = null;
});

const wave = { lead: 'I', points: [{ x: 0, y: 0 }] };

async function reportOf(patientId: number, points = wave.points) {
  const controller = new GimaPdfController([{ ...wave, points }], patientId);
  await expect.poll(() => controller.viewState).not.toBe(ViewState.busy);
  return controller;
}

test.each([
  ['a patient', 'anna', '', null, 'anna'],
  ['a carer who does a patient’s task', 'marco', String(henk), null, 'henk'],
  [
    'a carer who has opened a patient',
    'marco',
    '',
    new PatientModel({ idEntity: anna, username: 'anna' }),
    'anna',
  ],
  ['a carer, for nobody else', 'marco', '', null, 'marco'],
  ['a carer, for nobody they know', 'marco', String(stranger), null, undefined],
])('the report of %s reaches the right record', async (_, user, taskPatientId, selected, owner) => {
  await signedInPhoneAt(demo, user);
  sessionManager.selectedPatient = selected;
  const before = demo.data.clinicalRecord.notes.length;
  const controller = await reportOf(measuredPatientId(taskPatientId));
  // The carer may have gone on to somebody else meanwhile.
  sessionManager.selectedPatient = null;
  expect(await controller.sendNote()).toBe(owner !== undefined);
  expect(demo.data.clinicalRecord.notes.slice(before).map(({ username }) => username)).toEqual(
    owner === undefined ? [] : [owner],
  );
});

test('a carer sees whose heart it is', async () => {
  await signedInPhoneAt(demo, 'marco');
  const controller = await reportOf(henk);
  await expect.poll(() => controller.patientName).toBe('Henk Dijkstra');
});

test('nothing is sent of an empty recording', async () => {
  await signedInPhoneAt(demo, 'anna');
  const controller = await reportOf(anna, []);
  expect([controller.viewState, await controller.sendNote()]).toEqual([ViewState.error, false]);
});
