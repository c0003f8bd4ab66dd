import { ConfigHolder } from '@/core/configuration/config_holder';
import { BaseController, ViewState } from '@/core/domain/base_controller';
import { PassiveModeHelper } from '@/core/passive/passive_mode_helper';
import { sessionManager } from '@/core/session/session_manager';
import { UserRepository } from '@/features/account/data/user.repository';
import { keepCredentials, keepProfile } from '@/features/login/domain/session_steps';
import { CredentialsModel } from '@/models/credentials.model';
import type { QuorlAuthenticationParams } from '@/models/quorl_authentication_params.model';
import { platform } from '@/platform/platform';
import { authenticationRepository } from '@/repositories/authentication.repository';
import * as Utils from '@/utils/utils';

/** What signs the last person out: it must not sweep the next one away. */
let leaving: Promise<unknown> = Promise.resolve();

/** Signs the partner platform's person in without a question, and out again when they have measured. */
export class AuthenticationQuorlLifeController extends BaseController {
  loginSucceeded = false;
  /** The person has left, or another login has taken this one's place: nothing more is stored. */
  private isOver = false;
  private isReplaced = false;
  /** Storing this login's credentials, which a logout must not overtake; null before they have come. */
  private credentialsKept: Promise<void> | null = null;
  /** They use the application themselves, so that the server sends messages to this phone. */
  private getsMessages = false;

  constructor(
    readonly params: QuorlAuthenticationParams,
    private readonly repository = new UserRepository(),
  ) {
    super();
    this.endWithThis(() => {
      this.isOver = true;
      this.isReplaced = true;
    });
    void this._handleSilentLogin();
  }

  /** The screen has gone on to measuring. */
  async resetSucceedLogin() {
    this.loginSucceeded = false;
    await new Promise((resolve) => setTimeout(resolve));
    this.notifyListeners();
  }

  /**
   * Leaves nobody signed in, whatever is under way, and closes the application. It stays open, and this answers false, when
   * the partner has sent another login meanwhile.
   */
  async leave(): Promise<boolean> {
    this.isOver = true;
    this.setState(ViewState.busy);
    leaving = this.forgetPerson().catch(Utils.logFailure);
    await leaving;
    if (!this.isReplaced) await platform.screen.closeApplication();
    return !this.isReplaced;
  }

  private async _handleSilentLogin() {
    this.setState(ViewState.busy);
    try {
      await leaving;
      await this.obtainSession();
      if (this.isOver) return;
      // It would read the device in place of the screen, which then waits for nothing.
      await PassiveModeHelper.stop();
      sessionManager.logIn();
      this.loginSucceeded = true;
      this.setState(ViewState.idle);
    } catch (error) {
      void Utils.log(`Error on handleSilentLogin method: ${(error as Error).message}`);
      if (this.isOver) return;
      // Credentials that can't be used must not open the application at the next start.
      await this.forgetPerson();
      this.setState(ViewState.error);
    }
  }

  private async obtainSession() {
    const { userId, userPwd, instanceName } = this.params;
    const instance = ConfigHolder.currentConfig.instances.find(({ name }) => name === instanceName);
    if (!instance) throw new Error('Error getting url instance');
    await sessionManager.selectServer(instance.url);
    const answer = await authenticationRepository.login(userPwd, userId);
    const isUsable = answer instanceof CredentialsModel && answer.accessToken && answer.refreshToken;
    if (!isUsable) throw new Error('Error getting credential.');
    if (this.isOver) return;
    this.getsMessages = sessionManager.credentials.username === userId;
    this.credentialsKept = keepCredentials(answer, userId);
    await this.credentialsKept;
    const profile = await this.repository.getUserProfileByUsername(userId);
    if (!profile) throw new Error('Error getting profile. Profile is not found');
    if (!profile.isSupported) throw new Error('Error getting profile. Profile is not supported');
    if (!this.isOver) await keepProfile(profile);
  }

  /** Somebody else who was signed in before stays so when this login was refused. */
  private async forgetPerson() {
    if (!this.credentialsKept) return;
    await this.credentialsKept.catch(Utils.logFailure);
    await sessionManager.logOut({ isForced: !this.getsMessages });
  }
}
