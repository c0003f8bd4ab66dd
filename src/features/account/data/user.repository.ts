import type { PasswordRecoveryMethod } from '@/models/password_recovery_method';
import type { ProfileChanges } from '@/models/user_profile.model';
import { BaseRepository } from '@/network/base_repository';
import { UserDataSource } from './user.data_source';

/** The user's own account. What fails is logged and answered with null, or false where nothing is read. */
export class UserRepository extends BaseRepository {
  constructor(private readonly dataSource = new UserDataSource()) {
    super();
  }

  getUserProfileByUsername(username: string) {
    const work = () => this.dataSource.getUserProfileByUsername(username);
    return this.attempt('getUserProfileByUsername', work, null);
  }

  editUserProfile(values: ProfileChanges) {
    return this.succeeds('editUserProfile', () => this.dataSource.editUserProfile(values));
  }

  /** The profile fields that must not be left empty. */
  getRequirementParameters(username: string) {
    const work = () => this.dataSource.getRequirementParameters(username);
    return this.attempt('getRequirementParameters', work, null);
  }

  getMedicSpecialityList() {
    return this.attempt('getMedicSpecialityList', () => this.dataSource.getMedicSpecialityList(), null);
  }

  shouldChangePassword() {
    return this.attempt('shouldChangePassword', () => this.dataSource.shouldChangePassword(), null);
  }

  changePassword(currentPassword: string, newPassword: string) {
    const work = () => this.dataSource.changePassword(currentPassword, newPassword);
    return this.attempt('changePassword', work, null);
  }

  /** Null when the server's answer can't be used; "refused" when the person has no access as they act now. */
  getTermsOfUse() {
    return this.attempt('getTermsOfUse', () => this.dataSource.getTermsOfUse(), null);
  }

  /** Whether the server has kept the consent; null when that is not known. */
  acceptTermsOfUse() {
    return this.attempt('acceptTermsOfUse', () => this.dataSource.acceptTermsOfUse(), null);
  }

  recoverPassword(method: PasswordRecoveryMethod, username: string) {
    return this.succeeds('recoverPassword', () => this.dataSource.recoverPassword(method, username));
  }
}
