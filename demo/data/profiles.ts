/*
 * Derives a whole profile from little more than a person's idEntity, so the same person gets the
 * same details each time. Whether someone is a patient shifts the year of birth and decides which
 * fields are required. Details in the person's traits are spread last and so replace any derived
 * value.
 */
import type { DemoPerson } from '../people';

/**
 * Only the presence of the key counts, not what is stored under it.
 */
const isPatient = (person: DemoPerson) => 'USR' in person.institutions;

/** The profile as the platform sends it: texts, integers, truth values and nulls, in its own order. */
export function profileOf(person: DemoPerson): Record<string, unknown> {
  // With an idEntity of 101, the address is "11 Orchard Street" (101 % 90), the height "169" (158
  // + 101 % 30), the gender "Female" because the number is odd, and a patient's year of birth 1939
  // (1938 + 101 % 20).
  const { idEntity } = person;
  return {
    idEntity,
    name: person.name,
    username: person.username,
    imgUrl: `/rest/WsImageManager/Entity/${idEntity}`,
    defaultLanguage: 'en',
    idNumber: `1${idEntity}388`,
    snsNumber: `3${idEntity}7142`,
    address: `${idEntity % 90} Orchard Street`,
    city: 'Rosewood',
    state: 'Northshire',
    postalCode: '4150',
    institutionalHouse: false,
    dateOfBirth: `${(isPatient(person) ? 1938 : 1972) + (idEntity % 20)}-03-14`,
    ssNumber: `1${idEntity}55102`,
    job: null,
    gender: idEntity % 2 ? 'Female' : 'Male',
    genderCode: idEntity % 2 ? 'Female' : 'Male',
    phone: `+3519120${idEntity}4`,
    emergencyPhone: `+3519340${idEntity}8`,
    height: String(158 + (idEntity % 30)),
    maritalStatus: 'Married',
    maritalStatusCode: 'M',
    email: `${person.username}@example.com`,
    insurance: null,
    insuranceNumber: null,
    entityCode: `E${idEntity}`,
    houseName: null,
    idHouse: 7000 + idEntity,
    academicDegree: null,
    idAcademicDegree: null,
    medicLicence: null,
    medicLicenceValidity: null,
    medicSpecialty: null,
    medicSpecialtyCode: null,
    clinicName: null,
    pemInstitutionCode: null,
    vatNumber: `2${idEntity}6630`,
    tempUser: false,
    profileInstitution: person.institutions,
    ...person.traits.details,
  };
}

/** The profile fields that must not be left empty. */
export const requiredFields = (person: DemoPerson) =>
  isPatient(person) ? ['name', 'phone', 'address', 'city', 'email'] : ['name', 'email'];

/**
 * In alphabetical order.
 */
export const specialties = [
  'Cardiology',
  'Endocrinology',
  'General practice',
  'Geriatrics',
  'Internal medicine',
  'Neurology',
  'Pulmonology',
];
