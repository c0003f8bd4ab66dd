import { BaseController, ViewState } from '@/core/domain/base_controller';
import { register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TermsOfUseModel } from '@/features/account/data/terms_of_use.model';
import { UserRepository } from '@/features/account/data/user.repository';
import { filledConsent } from './filled_consent';

/** What a person has to do before they use the application: accept the terms, and change an expired password. */
export class TermsOfUseScreenController extends BaseController {
  termsOfUse: TermsOfUseModel | null = null;
  /** The server has said something about them, if only that it can't tell. */
  hasAnswer = false;
  /** The person no longer has access under the profile and institution for which they last acted. */
  isRefused = false;
  /** The server wants a new password before the person goes on. */
  passwordChange = true;
  /** What the person has just signed in with, for a password change that may follow. */
  currentPassword = '';

  constructor(private readonly repository = new UserRepository()) {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.reset()));
  }

  /** Ends in success when there are terms to decide on. */
  async getTermsOfUseData() {
    const isOutdated = this.supersede();
    this.termsOfUse = null;
    this.hasAnswer = false;
    this.setState(ViewState.busy);
    const [answer, passwordRules] = await Promise.all([
      this.repository.getTermsOfUse(),
      this.repository.shouldChangePassword(),
    ]);
    if (isOutdated()) return;
    this.hasAnswer = answer !== 'unanswered';
    this.isRefused = answer === 'refused';
    this.termsOfUse = typeof answer === 'string' ? null : answer;
    this.passwordChange = passwordRules?.passwordChange ?? false;
    this.setState(this.termsOfUse ? ViewState.success : ViewState.error);
  }

  /** The terms as HTML that still has to be made safe. */
  get formatTermsOfUseData(): string {
    return this.termsOfUse ? filledConsent(this.termsOfUse) : '';
  }

  async acceptTerms(): Promise<boolean> {
    this.setState(ViewState.busy);
    const isAccepted = (await this.repository.acceptTermsOfUse()) ?? false;
    this.setState(isAccepted ? ViewState.idle : ViewState.error);
    return isAccepted;
  }

  /** Hands the typed password over: nothing keeps it any longer here. */
  takeCurrentPassword(): string {
    const { currentPassword } = this;
    this.currentPassword = '';
    return currentPassword;
  }

  reset() {
    this.supersede();
    this.termsOfUse = null;
    this.hasAnswer = false;
    this.currentPassword = '';
    this.setState(ViewState.idle);
  }
}

register(TermsOfUseScreenController, () => new TermsOfUseScreenController());
