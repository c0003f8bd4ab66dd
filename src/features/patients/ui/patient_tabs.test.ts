import { expect, test } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { PatientModel } from '@/models/patient.model';
import { TabType } from '../domain/tab_type';
import { openTab } from './patient_tabs';

const demo = await demoPlatform();

test('only when the contacts are known does a patient count as out of reach for messages', async () => {
  await signedInPhoneAt(demo, 'marco');
  sessionManager.selectedPatient = new PatientModel({ username: 'nobody' });
  demo.faults.add({ path: '*/Contacts', status: 500, times: 1 });
  await expect(openTab(TabType.chat)).rejects.toThrow();
  expect(await openTab(TabType.chat)).toHaveProperty('Screen');
  sessionManager.selectedPatient = null;
});
