import { isSupportedProfile } from '@/utils/supported_profiles';
import {
  anything,
  flag,
  integer,
  listOf,
  mapOf,
  nested,
  optional,
  record,
  text,
  withDefault,
} from './record';

/** An institution that the user belongs to. */
export class InstitutionModel extends record({
  idInstitution: integer,
  name: text,
  archived: withDefault(flag, false),
}) {}

/** The values that the user can change. An empty text empties a field. */
export type ProfileChanges = Partial<
  Pick<
    UserProfileModel,
    | 'name'
    | 'idNumber'
    | 'snsNumber'
    | 'address'
    | 'city'
    | 'state'
    | 'postalCode'
    | 'dateOfBirth'
    | 'ssNumber'
    | 'gender'
    | 'genderCode'
    | 'phone'
    | 'emergencyPhone'
    | 'height'
    | 'email'
    | 'idHouse'
    | 'medicLicence'
    | 'medicLicenceValidity'
    | 'medicSpecialty'
    | 'medicSpecialtyCode'
    | 'clinicName'
    | 'vatNumber'
  >
>;

/** A person as the platform knows them. Dates are `yyyy-MM-dd`. */
export class UserProfileModel extends record({
  idEntity: integer,
  name: text,
  username: text,
  /** Empty without a picture. */
  imgUrl: withDefault(text, ''),
  defaultLanguage: optional(anything),
  idNumber: optional(text),
  /** In the national health service. */
  snsNumber: optional(text),
  address: optional(text),
  city: optional(text),
  state: optional(text),
  postalCode: optional(text),
  institutionalHouse: optional(flag),
  dateOfBirth: optional(text),
  /** Social security. */
  ssNumber: optional(text),
  job: optional(text),
  /** As it is shown; the code is "Male" or "Female". */
  gender: optional(text),
  genderCode: optional(text),
  phone: optional(text),
  emergencyPhone: optional(text),
  height: optional(text),
  maritalStatus: optional(text),
  maritalStatusCode: optional(text),
  email: optional(text),
  insurance: optional(text),
  insuranceNumber: optional(text),
  entityCode: optional(text),
  houseName: optional(text),
  /** The address record, sent back with every change of address. */
  idHouse: optional(integer),
  academicDegree: optional(text),
  idAcademicDegree: optional(integer),
  medicLicence: optional(text),
  medicLicenceValidity: optional(text),
  medicSpecialty: optional(text),
  medicSpecialtyCode: optional(text),
  clinicName: optional(text),
  /** Present for carers whose medical data is kept. */
  pemInstitutionCode: optional(text),
  vatNumber: optional(text),
  tempUser: withDefault(flag, false),
  /** By profile code, in the server's order. */
  profileInstitution: withDefault(mapOf(listOf(nested(() => InstitutionModel))), {}),
}) {
  get isSupported() {
    return Object.keys(this.profileInstitution).some(isSupportedProfile);
  }

  get userHasEmail() {
    return Boolean(this.email);
  }

  get userHasAddress() {
    return Boolean(this.address || this.city || this.state || this.postalCode);
  }

  get userHasContactInformation() {
    return Boolean(this.userHasAddress || this.phone || this.emergencyPhone || this.email);
  }

  get userHasBasicInformation() {
    return Boolean(
      this.dateOfBirth || this.gender || this.maritalStatus || this.height || this.academicDegree,
    );
  }

  get addressString() {
    const city = this.city && `, ${this.city}`;
    const state = this.state && `, ${this.state}`;
    const postalCode = this.postalCode && ` - ${this.postalCode}`;
    return [this.address, city, state, postalCode].join('');
  }

  /** The day comes first. */
  get birthDateString() {
    return this.dateOfBirth?.split('-').reverse().join('-') ?? '';
  }

  /** In full years; empty when the date of birth is not known. */
  get ageString() {
    const [year, month, day] = (this.dateOfBirth ?? '').split('-').map(Number);
    if (!year || !month || !day) return '';
    const today = new Date();
    const monthsLeft = month - (today.getMonth() + 1);
    const isBeforeBirthday = monthsLeft > 0 || (monthsLeft === 0 && today.getDate() < day);
    return String(today.getFullYear() - year - (isBeforeBirthday ? 1 : 0));
  }

  /** A copy with the given values; a value that is not given, or null, keeps the old one. */
  editUserCopyWith(changes: ProfileChanges) {
    const given = Object.entries(changes).filter(([, value]) => value !== null && value !== undefined);
    return this.copyWith(Object.fromEntries(given));
  }
}
