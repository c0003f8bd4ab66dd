import { PasswordRecoveryMethod } from '@/models/password_recovery_method';
import { listOf, text } from '@/models/record';
import { type ProfileChanges, UserProfileModel } from '@/models/user_profile.model';
import { dioClient } from '@/network/dio_client';
import { OperationResult } from './operation_result.model';
import { PasswordRequirementsResponse } from './password_requirements.model';
import { termsOfUseIn } from './terms_of_use.model';

const profilePath = '/rest/WsDataManager/Profile';
const passwordPath = '/rest/WsDataManager/Password';
const consentPath = '/rest/WsDataManager/Consent';

const texts = listOf(text);

/** The requests about the user's own account. Each throws when it fails. */
export class UserDataSource {
  async getUserProfileByUsername(username: string) {
    const response = await dioClient.get(profilePath, { queryParameters: { username } });
    return UserProfileModel.fromJson(response.dataOrFail('Error getting user profile'));
  }

  async editUserProfile(values: ProfileChanges) {
    const response = await dioClient.put(profilePath, { body: values });
    response.dataOrFail('Error editing the user profile');
  }

  /** The profile fields that must not be left empty. */
  async getRequirementParameters(username: string) {
    const path = `${profilePath}/RequiredParameters`;
    const response = await dioClient.get(path, { queryParameters: { username } });
    return texts.read(response.dataOrFail('Error getting the required profile fields'));
  }

  async getMedicSpecialityList() {
    const response = await dioClient.get('/rest/Mobile/Mhr/Specialties');
    return texts.read(response.dataOrFail('Error getting medic speciality list'));
  }

  async shouldChangePassword() {
    const response = await dioClient.get(passwordPath);
    const body = response.dataOrFail('Error checking if the password should be changed');
    return PasswordRequirementsResponse.fromJson(body);
  }

  async changePassword(currentPassword: string, newPassword: string) {
    const response = await dioClient.post(passwordPath, { body: { currentPassword, newPassword } });
    return PasswordRequirementsResponse.fromJson(response.dataOrFail('Error changing password'));
  }

  async getTermsOfUse() {
    const response = await dioClient.get(consentPath);
    if (response.statusCode === -1) return 'unanswered';
    if (response.statusCode === 403) return 'refused';
    return termsOfUseIn(response.dataOrFail('Error getting terms of use'));
  }

  async acceptTermsOfUse() {
    const response = await dioClient.post(consentPath);
    return OperationResult.fromJson(response.dataOrFail('Error accepting terms of use')).success;
  }

  async recoverPassword(method: PasswordRecoveryMethod, username: string) {
    const channel = method === PasswordRecoveryMethod.email ? 'EMAIL' : 'SMS';
    const response = await dioClient.post(`${passwordPath}/Reset`, { body: { username, method: channel } });
    response.dataOrFail('Error recovering password');
  }
}
