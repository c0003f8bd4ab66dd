import type { TextKey } from '@/core/localization/text_key';
import type { ImageAsset } from '@/resources/image_assets';
import { EditProfileField } from '../domain/edit_profile_field';
import type { EditUserProfileScreenController } from '../domain/edit_user_profile.controller';

export interface ProfileInput {
  field: EditProfileField;
  label: TextKey;
  iconAsset: ImageAsset;
  /** Stands where nothing is typed or chosen yet. */
  hint: TextKey;
  inputMode?: 'email' | 'tel' | 'numeric';
  /** What the browser may fill in. */
  autoComplete?: string;
}

export interface ProfileInputProps {
  controller: EditUserProfileScreenController;
  input: ProfileInput;
}

interface ProfileSection {
  title: TextKey;
  inputs: readonly ProfileInput[];
}

const aText = { hint: 'editProfileScreen.hintText' } as const;
const aNumber = { hint: 'editProfileScreen.hintNumber', inputMode: 'numeric' } as const;
const aPhone = { hint: 'editProfileScreen.hintNumber', inputMode: 'tel' } as const;
const aDate = { hint: 'editProfileScreen.hintDateBirth' } as const;
const aChoice = { hint: 'editProfileScreen.hintOption' } as const;

/** What can be edited, as it stands on the screen. */
export const profileSections: readonly ProfileSection[] = [
  {
    title: 'editProfileScreen.personalInfo',
    inputs: [
      {
        ...aText,
        field: EditProfileField.name,
        label: 'editProfileScreen.name',
        iconAsset: 'assets/images/patients.svg',
        autoComplete: 'name',
      },
      {
        field: EditProfileField.email,
        label: 'editProfileScreen.email',
        iconAsset: 'assets/images/email.svg',
        hint: 'editProfileScreen.hintEmail',
        inputMode: 'email',
        autoComplete: 'email',
      },
      {
        ...aDate,
        field: EditProfileField.dateOfBirth,
        label: 'editProfileScreen.birthday',
        iconAsset: 'assets/images/age.svg',
      },
      {
        ...aChoice,
        field: EditProfileField.gender,
        label: 'editProfileScreen.gender',
        iconAsset: 'assets/images/gender.svg',
      },
    ],
  },
  {
    title: 'editProfileScreen.contactInfo',
    inputs: [
      {
        ...aText,
        field: EditProfileField.address,
        label: 'editProfileScreen.address',
        iconAsset: 'assets/images/address.svg',
        autoComplete: 'street-address',
      },
      {
        // It can hold letters: "1012 AB".
        ...aText,
        field: EditProfileField.postalCode,
        label: 'editProfileScreen.postalCode',
        iconAsset: 'assets/images/location.svg',
        autoComplete: 'postal-code',
      },
      {
        ...aText,
        field: EditProfileField.city,
        label: 'editProfileScreen.city',
        iconAsset: 'assets/images/location.svg',
        autoComplete: 'address-level2',
      },
      {
        ...aText,
        field: EditProfileField.state,
        label: 'editProfileScreen.state',
        iconAsset: 'assets/images/location.svg',
        autoComplete: 'address-level1',
      },
      {
        ...aPhone,
        field: EditProfileField.phone,
        label: 'editProfileScreen.phone',
        iconAsset: 'assets/images/phone-number.svg',
        autoComplete: 'tel',
      },
      {
        ...aPhone,
        field: EditProfileField.emergencyPhone,
        label: 'editProfileScreen.emergencyPhone',
        iconAsset: 'assets/images/phone-number.svg',
      },
    ],
  },
  {
    title: 'editProfileScreen.physicalInfo',
    inputs: [
      {
        ...aNumber,
        field: EditProfileField.height,
        label: 'editProfileScreen.height',
        iconAsset: 'assets/images/height.svg',
      },
    ],
  },
  {
    title: 'editProfileScreen.identificationsNumbers',
    inputs: [
      {
        ...aNumber,
        field: EditProfileField.snsNumber,
        label: 'editProfileScreen.field_snsNumber',
        iconAsset: 'assets/images/clinical-data.svg',
      },
      {
        ...aNumber,
        field: EditProfileField.ssNumber,
        label: 'editProfileScreen.field_ssNumber',
        iconAsset: 'assets/images/bmi.svg',
      },
      {
        ...aNumber,
        field: EditProfileField.vatNumber,
        label: 'editProfileScreen.field_vatNumber',
        iconAsset: 'assets/images/barcode.svg',
      },
      {
        ...aNumber,
        field: EditProfileField.idNumber,
        label: 'editProfileScreen.field_idNumber',
        iconAsset: 'assets/images/patients.svg',
      },
    ],
  },
  {
    title: 'editProfileScreen.medicalInformation',
    inputs: [
      {
        ...aNumber,
        field: EditProfileField.medicLicence,
        label: 'editProfileScreen.field_medicLicence',
        iconAsset: 'assets/images/medic-avatar.svg',
      },
      {
        ...aDate,
        field: EditProfileField.medicValidity,
        label: 'editProfileScreen.field_medicLicenceValidity',
        iconAsset: 'assets/images/calendar.svg',
      },
      {
        ...aChoice,
        field: EditProfileField.medicSpecialty,
        label: 'editProfileScreen.field_medicSpecialty',
        iconAsset: 'assets/images/category.svg',
      },
      {
        ...aNumber,
        field: EditProfileField.medicSpecCode,
        label: 'editProfileScreen.field_medicSpecialtyCode',
        iconAsset: 'assets/images/category.svg',
      },
      {
        ...aText,
        field: EditProfileField.clinicName,
        label: 'editProfileScreen.field_clinicName',
        iconAsset: 'assets/images/institution.svg',
      },
    ],
  },
];
