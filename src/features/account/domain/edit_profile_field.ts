import type { TextKey } from '@/core/localization/text_key';

/** What people can change in their own profile, each under the name by which the server knows it. */
export enum EditProfileField {
  name = 'name',
  height = 'height',
  gender = 'gender',
  address = 'address',
  city = 'city',
  state = 'state',
  postalCode = 'postalCode',
  dateOfBirth = 'dateOfBirth',
  phone = 'phone',
  emergencyPhone = 'emergencyPhone',
  email = 'email',
  snsNumber = 'snsNumber',
  ssNumber = 'ssNumber',
  idNumber = 'idNumber',
  vatNumber = 'vatNumber',
  medicLicence = 'medicLicence',
  medicValidity = 'medicLicenceValidity',
  medicSpecialty = 'medicSpecialty',
  medicSpecCode = 'medicSpecialtyCode',
  clinicName = 'clinicName',
}

const { address, city, state, postalCode } = EditProfileField;
const { medicLicence, medicValidity, medicSpecialty, medicSpecCode, clinicName } = EditProfileField;

/** A change of any of them names the address record that it belongs to. */
export const addressFields: readonly EditProfileField[] = [address, city, state, postalCode];

export const medicalFields: readonly EditProfileField[] = [
  medicLicence,
  medicValidity,
  medicSpecialty,
  medicSpecCode,
  clinicName,
];

interface FieldRule {
  /** Of the whole text, unless that is empty. */
  pattern: RegExp;
  /** Says what is wrong with the text, or that it is missing. */
  error: TextKey;
  /** The error is shown, and the person can save all the same. */
  isAdvice?: true;
}

const anything = /^/;
const digits = /^\d+$/;
const phone: FieldRule = { pattern: /^\+?\d{9,14}$/, error: 'editProfileScreen.phoneError' };
const inputError = 'editProfileScreen.inputError';

export const fieldRules: Record<EditProfileField, FieldRule | null> = {
  name: { pattern: anything, error: 'editProfileScreen.nameError' },
  height: {
    pattern: /^([1-9]\d?|1\d\d|2[0-4]\d|25[0-5])$/,
    error: 'editProfileScreen.heightError',
    isAdvice: true,
  },
  gender: { pattern: anything, error: inputError, isAdvice: true },
  address: { pattern: anything, error: 'editProfileScreen.addressError' },
  // Whatever stands there is right.
  city: null,
  state: { pattern: anything, error: inputError, isAdvice: true },
  postalCode: { pattern: digits, error: inputError, isAdvice: true },
  dateOfBirth: { pattern: anything, error: 'editProfileScreen.dateOfBirthError' },
  phone,
  emergencyPhone: phone,
  email: {
    pattern: /^[a-zA-Z0-9_.+-]+@([a-zA-Z0-9-]+\.)+[a-zA-Z0-9]{2,}$/,
    error: 'editProfileScreen.emailError',
  },
  snsNumber: { pattern: digits, error: 'editProfileScreen.snsNumberError' },
  ssNumber: { pattern: digits, error: 'editProfileScreen.ssNumberError' },
  idNumber: { pattern: digits, error: inputError },
  vatNumber: { pattern: /^\d{9}$/, error: 'editProfileScreen.vatNumberError' },
  medicLicence: { pattern: /^\d{1,6}$/, error: 'editProfileScreen.medicLicenceError' },
  medicLicenceValidity: { pattern: anything, error: 'editProfileScreen.medicValidityError' },
  medicSpecialty: { pattern: anything, error: inputError },
  medicSpecialtyCode: { pattern: digits, error: 'editProfileScreen.medicSpecCodeError' },
  clinicName: { pattern: anything, error: 'editProfileScreen.clinicNameError' },
};
