/*
 * Shows profiles and lets people change their own. Reading goes by the username in the query,
 * through personInView, while a change applies only to the account of the session. A change may
 * name just some fields: those left out are absent after reading, so the final assignment keeps
 * their old values. The checks all come before that assignment, so a refused change alters
 * nothing.
 */
import { requiredFields, specialties } from '../data/profiles';
import { personInView } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { day, like, oneOf, optional, text } from './shapes';

/**
 * Lets a date be cleared with an empty text, which day alone would refuse.
 */
const dayOrEmpty = (value: unknown) => (value === '' ? '' : day(value));

/**
 * Each reader here except genderCode accepts an empty text; which fields must stay filled is
 * decided per person in the PUT handler.
 */
const editable = {
  name: text,
  idNumber: text,
  snsNumber: text,
  address: text,
  city: text,
  state: text,
  postalCode: text,
  dateOfBirth: dayOrEmpty,
  ssNumber: text,
  gender: text,
  genderCode: oneOf('Male', 'Female'),
  phone: text,
  emergencyPhone: text,
  height: like(/^\d*$/, 'a whole number'),
  email: text,
  vatNumber: text,
  medicLicence: text,
  medicLicenceValidity: dayOrEmpty,
  medicSpecialty: text,
  medicSpecialtyCode: text,
  clinicName: text,
};

// An address change names the record that it changes.
const changes = Object.fromEntries(
  Object.entries({ ...editable, idHouse: text }).map(([key, read]) => [key, optional<string>(read)]),
);

export const profileRoutes = [
  signedIn(
    'GET',
    '/rest/WsDataManager/Profile',
    { username: text },
    (call) => personInView(call, call.fields.username).profile,
    { withoutProfile: true },
  ),
  signedIn('PUT', '/rest/WsDataManager/Profile', changes, ({ account, fields }) => {
    // idHouse only identifies the record, so it is split off and never written to the profile.
    const { idHouse, ...changed } = fields;
    if (idHouse !== undefined && idHouse !== String(account.profile.idHouse)) {
      throw new Refusal(400, '"idHouse" is not the address record of this person');
    }
    // A field that was not sent is undefined here and passes. If phone is required, sending it as
    // '' gives a 400, while leaving it out is fine.
    const emptied = requiredFields(account.person).find((key) => changed[key] === '');
    if (emptied) throw new Refusal(400, `"${emptied}" must not be empty`);
    Object.assign(account.profile, changed);
  }),
  signedIn('GET', '/rest/WsDataManager/Profile/RequiredParameters', { username: text }, (call) =>
    requiredFields(personInView(call, call.fields.username).person),
  ),
  signedIn('GET', '/rest/Mobile/Mhr/Specialties', {}, () => specialties),
];
