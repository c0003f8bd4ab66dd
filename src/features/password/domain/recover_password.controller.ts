import { BaseController, ViewState } from '@/core/domain/base_controller';
import { UserRepository } from '@/features/account/data/user.repository';
import { PasswordRecoveryMethod } from '@/models/password_recovery_method';

/** Asks the server for a new password, which reaches the person by e-mail or text message. */
export class RecoverPasswordController extends BaseController {
  username = '';
  method = PasswordRecoveryMethod.none;

  constructor(private readonly repository = new UserRepository()) {
    super();
  }

  get canResetPassword() {
    return this.username !== '' && this.method !== PasswordRecoveryMethod.none;
  }

  setUsername(username: string) {
    this.username = username;
    this.notifyListeners();
  }

  setMethod(method: PasswordRecoveryMethod) {
    this.method = method;
    this.notifyListeners();
  }

  async resetPassword() {
    this.setState(ViewState.busy);
    const isSent = await this.repository.recoverPassword(this.method, this.username);
    this.setState(isSent ? ViewState.idle : ViewState.error);
  }
}
