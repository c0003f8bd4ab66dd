import { ConfigHolder } from '@/core/configuration/config_holder';
import { markAnotherPerson } from '@/core/errors/log_borders';
import { PassiveModeHelper } from '@/core/passive/passive_mode_helper';
import { endSessionAtNextStart } from '@/core/session/passing_session';
import { sessionManager } from '@/core/session/session_manager';
import type { CredentialsModel } from '@/models/credentials.model';
import type { UserProfileModel } from '@/models/user_profile.model';
import * as Utils from '@/utils/utils';

// What every sign-in does, one after the other, with what the server has answered.

/**
 * Stores the credentials, and ends the session of somebody else that the phone may still hold. Until
 * `keepSessionAtNextStart`, nobody finds them at the next start: who the person is isn't known yet.
 */
export async function keepCredentials(fresh: CredentialsModel, username: string) {
  const { apiUrl } = ConfigHolder;
  const { accessToken, refreshToken, expiresIn } = fresh;
  const { entity, username: signedInUsername } = sessionManager.credentials;
  const isSamePerson = signedInUsername === username;
  // That session may be one at another server, which can't be asked from here.
  const { hasSessionElsewhere } = sessionManager;
  if (hasSessionElsewhere || (signedInUsername && !isSamePerson)) {
    await sessionManager.logOut({ isForced: hasSessionElsewhere });
    if (apiUrl !== ConfigHolder.apiUrl) throw new Error('Another server was chosen during the sign-in');
  }
  await endSessionAtNextStart();
  await PassiveModeHelper.takeBackEnd().catch(Utils.logFailure);
  if (!hasSessionElsewhere && entity && isSamePerson) {
    await sessionManager.setAccessAndRefreshToken(accessToken ?? '', refreshToken ?? '', expiresIn ?? 0);
    return;
  }
  const { lastUsernameUsed } = sessionManager;
  if (lastUsernameUsed && lastUsernameUsed !== username) void markAnotherPerson();
  await sessionManager.setCredentials(fresh);
  await sessionManager.setUsername(username);
}

/** Stores who the person is. A token without a profile code leaves the choice to the phone: the first that it supports. */
export async function keepProfile(profile: UserProfileModel) {
  sessionManager.userProfile = profile;
  await sessionManager.setUsername(profile.username);
  if (sessionManager.credentials.profile) return;
  const [code, institutions] = Object.entries(profile.profileInstitution).find(([key]) =>
    Utils.isSupportedProfile(key),
  )!;
  await sessionManager.setProfile(code);
  await sessionManager.setIdInstitution(institutions[0]?.idInstitution ?? 0);
}
