import { BaseController, ViewState } from '@/core/domain/base_controller';
import { appLocalizations } from '@/core/localization/app_localizations';
import type { TextKey } from '@/core/localization/text_key';
import { sessionManager } from '@/core/session/session_manager';
import type { ProfileChanges } from '@/models/user_profile.model';
import { UserRepository } from '../data/user.repository';
import { addressFields, EditProfileField, fieldRules, medicalFields } from './edit_profile_field';

/** The codes that the server knows. */
export const genderCodes: readonly string[] = ['Male', 'Female'];

/** A gender is chosen by its code; the word for it follows from that. */
const keyOf = (field: EditProfileField) => (field === EditProfileField.gender ? 'genderCode' : field);

/** Lets people correct their own profile, and says what the server would not take. */
export class EditUserProfileScreenController extends BaseController {
  private readonly userData = sessionManager.userProfile!;
  /** By the server's keys. */
  readonly changedValues: ProfileChanges = {};
  /** The server's keys of what must not be left empty. */
  requiredParameters: readonly string[] = [];
  /** Null when they could not be loaded. */
  specialties: readonly string[] | null = null;

  constructor(private readonly repository = new UserRepository()) {
    super();
  }

  async loadList() {
    this.setState(ViewState.busy);
    await Promise.all([this.getRequirementParameters(), this.getMedicSpecialityList()]);
    this.setState(ViewState.idle);
  }

  private async getRequirementParameters() {
    this.requiredParameters = (await this.repository.getRequirementParameters(this.userData.username)) ?? [];
  }

  async getMedicSpecialityList() {
    if (!this.isShown(EditProfileField.medicSpecialty)) return;
    this.specialties = await this.repository.getMedicSpecialityList();
    this.notifyListeners();
  }

  /** A residence looks after its own address, and only some carers' medical data is kept. */
  isShown(field: EditProfileField): boolean {
    const { institutionalHouse, pemInstitutionCode } = this.userData;
    if (addressFields.includes(field)) return institutionalHouse === false;
    if (medicalFields.includes(field))
      return Boolean(pemInstitutionCode) && sessionManager.hasProfile(['FCT']);
    return true;
  }

  /** Dates are "yyyy-MM-dd". */
  textOf(field: EditProfileField): string {
    const key = keyOf(field);
    return this.changedValues[key] ?? this.userData[key] ?? '';
  }

  setEditProfileField(field: EditProfileField, value: string) {
    Object.assign(this.changedValues, { [keyOf(field)]: value });
    if (field === EditProfileField.gender) {
      const word = value === 'Female' ? 'editProfileScreen.female' : 'editProfileScreen.male';
      Object.assign(this.changedValues, { gender: appLocalizations.text(word) });
    }
    const { idHouse } = this.userData;
    if (addressFields.includes(field) && idHouse !== null) Object.assign(this.changedValues, { idHouse });
    this.notifyListeners();
  }

  /** What is wrong with a field, if anything. */
  errorOf(field: EditProfileField): TextKey | undefined {
    return this.isValidValue(field) ? undefined : fieldRules[field]?.error;
  }

  private isValidValue(field: EditProfileField): boolean {
    const rule = fieldRules[field];
    const text = this.textOf(field);
    if (!rule) return true;
    if (text === '') return this.canBeEmptyValue(field);
    // What the server itself has sent can't be wrong, whatever it looks like.
    return text === this.userData[keyOf(field)] || rule.pattern.test(text);
  }

  private canBeEmptyValue(field: EditProfileField) {
    return field !== EditProfileField.name && !this.requiredParameters.includes(field);
  }

  get hasChanges() {
    return Object.keys(this.changedValues).length > 0;
  }

  get canSaveChanges() {
    return Object.values(EditProfileField).every(
      (field) => !this.isShown(field) || fieldRules[field]?.isAdvice || this.isValidValue(field),
    );
  }

  /** Answers whether the server has taken them; otherwise everything stays as it was typed. */
  async saveUserProfileChanges(): Promise<boolean> {
    this.setState(ViewState.busy);
    const isSaved = await this.repository.editUserProfile(this.changedValues);
    if (isSaved && this.userData.username === sessionManager.credentials.username) {
      sessionManager.updateUserProfile(this.userData.editUserCopyWith(this.changedValues));
    }
    this.setState(isSaved ? ViewState.success : ViewState.error);
    return isSaved;
  }
}
