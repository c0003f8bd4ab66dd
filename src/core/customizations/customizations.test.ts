import { expect, test } from 'vitest';
import { CredentialsModel } from '@/models/credentials.model';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { ConfigHolder } from '../configuration/config_holder';
import { sessionManager } from '../session/session_manager';
import { Customizations } from './customizations';

const usual = {
  allowPatientRequestAppointment: false,
  showContacts: true,
  showPatientNotes: true,
  allowAppointmentDoneExternally: false,
  showPatientGeolocation: true,
};
const own = { ...usual, showPatientGeolocation: false };

test.each([
  ['/tarnelo', 'USR', { ...own, allowPatientRequestAppointment: true, showContacts: false }],
  ['/tarnelo', 'ICT', { ...own, showPatientNotes: false }],
  ['/qa-tarnelo', 'FCT', { ...own, allowAppointmentDoneExternally: true }],
  ['/tarnelo/', 'FCT', { ...own, allowAppointmentDoneExternally: true }],
  ['/tarnelo/other', 'USR', usual],
  ['/rosewood', 'FCT', usual],
])('at %s, a person with the profile %s', async (path, profile, expected) => {
  installPlatform(testPlatform());
  await ConfigHolder.updateApiUrl(`https://care.example${path}`, { withVerification: false });
  sessionManager.credentials = CredentialsModel.empty.copyWith({ profile });
  expect(Customizations).toMatchObject(expected);
});
