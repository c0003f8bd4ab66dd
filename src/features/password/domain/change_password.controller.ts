import { BaseController, ViewState } from '@/core/domain/base_controller';
import { appLocalizations } from '@/core/localization/app_localizations';
import type { TextKey } from '@/core/localization/text_key';
import { PasswordRequirementsResponse } from '@/features/account/data/password_requirements.model';
import { UserRepository } from '@/features/account/data/user.repository';
import { calculate, checkStrengthRequirements, PasswordStrength } from './password_strength';

/** How the server says that the current password is another one. */
const wrongPasswordMessage = 'The current password is wrong';

const isCurrentWrong = (answer: PasswordRequirementsResponse | null) =>
  answer?.success === false && answer.message === wrongPasswordMessage;

const refusal = (reason: TextKey) =>
  new PasswordRequirementsResponse({ success: false, message: appLocalizations.text(reason) });

/** Replaces the account's password, by the person's own wish or because the server asks for it after a sign-in. */
export class ChangePasswordController extends BaseController {
  newPassword = '';
  confirmation = '';
  isCurrentPasswordWrong = false;
  passwordsDoNotMatch = false;
  currentVisible = false;
  newVisible = false;
  confirmationVisible = false;
  /** The server accepts only a password that meets all requirements. */
  strongPasswordEnforced = false;
  minimumLength = 1;
  /** After a sign-in the typed password is still at hand, unless the application was started anew. */
  asksForCurrentPassword: boolean;
  /** No answer has come to it: the server may have taken it. */
  private unansweredPassword: string | null = null;

  constructor(
    public currentPassword: string,
    readonly firstTimeLogin: boolean,
    private readonly repository = new UserRepository(),
  ) {
    super();
    this.asksForCurrentPassword = !firstTimeLogin || currentPassword === '';
  }

  get requirements() {
    return checkStrengthRequirements(this.newPassword, this.minimumLength);
  }

  get strength() {
    return calculate(this.requirements);
  }

  get isStrongEnough() {
    return this.strength === PasswordStrength.secure;
  }

  get canChangePassword() {
    return (
      this.currentPassword !== '' &&
      !this.isCurrentPasswordWrong &&
      this.newPassword !== '' &&
      this.confirmation !== '' &&
      !this.passwordsDoNotMatch &&
      (!this.strongPasswordEnforced || this.isStrongEnough)
    );
  }

  /** Without an answer every password counts as good enough: the server has the last word. */
  async passwordServiceRequirements() {
    const rules = await this.repository.shouldChangePassword();
    this.strongPasswordEnforced = rules?.enforceStrongPassword ?? false;
    this.minimumLength = rules?.requiredMinimumCharsStrongPass ?? 1;
    this.notifyListeners();
  }

  setCurrentPassword(password: string) {
    this.currentPassword = password;
    this.isCurrentPasswordWrong = false;
    this.notifyListeners();
  }

  setNewPassword(password: string) {
    this.newPassword = password;
    this.passwordsDoNotMatch = false;
    this.notifyListeners();
  }

  setConfirmation(password: string) {
    this.confirmation = password;
    this.passwordsDoNotMatch = false;
    this.notifyListeners();
  }

  toggleCurrentPasswordVisible() {
    this.currentVisible = !this.currentVisible;
    this.notifyListeners();
  }

  toggleNewPasswordVisible() {
    this.newVisible = !this.newVisible;
    this.notifyListeners();
  }

  toggleConfirmationVisible() {
    this.confirmationVisible = !this.confirmationVisible;
    this.notifyListeners();
  }

  /** The server's answer, or our own to two different passwords; null when none came. */
  async changePassword(): Promise<PasswordRequirementsResponse | null> {
    this.passwordsDoNotMatch = this.newPassword !== this.confirmation;
    if (this.passwordsDoNotMatch) {
      this.notifyListeners();
      return refusal('changePasswordScreen.mustMatch');
    }
    this.setState(ViewState.busy);
    let answer = await this.repository.changePassword(this.currentPassword, this.newPassword);
    if (isCurrentWrong(answer)) answer = (await this.changeUnanswered()) ?? answer;
    if (!answer) this.unansweredPassword = this.newPassword;
    const isWrong = isCurrentWrong(answer);
    if (isWrong) this.refuseCurrentPassword();
    this.setState(ViewState.idle);
    return isWrong ? refusal('changePasswordScreen.currentError') : answer;
  }

  /** The current password is no longer right when an earlier attempt has changed it and only the answer was lost. */
  private async changeUnanswered(): Promise<PasswordRequirementsResponse | null> {
    const { unansweredPassword, newPassword } = this;
    if (unansweredPassword === null) return null;
    const answer = await this.repository.changePassword(unansweredPassword, newPassword);
    const isChanged = answer && !isCurrentWrong(answer) && unansweredPassword === newPassword;
    return isChanged ? answer.copyWith({ success: true }) : answer;
  }

  private refuseCurrentPassword() {
    this.isCurrentPasswordWrong = true;
    // Who hasn't typed it here types it anew.
    if (!this.asksForCurrentPassword) this.currentPassword = '';
    this.asksForCurrentPassword = true;
  }
}
