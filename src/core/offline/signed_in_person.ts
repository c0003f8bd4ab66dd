import { ConfigHolder } from '@/core/configuration/config_holder';
import { sessionManager } from '@/core/session/session_manager';
import { ActingRole, RequestOwner } from './offline_request.model';

/** Whoever is signed in now, at the server that is chosen now. */
export const signedInOwner = () =>
  new RequestOwner({ username: sessionManager.credentials.username ?? '', apiUrl: ConfigHolder.apiUrl });

/** The same without a name, for what the phone keeps in the clear after a logout. */
export const signedInKey = () => `${ConfigHolder.apiUrl} ${sessionManager.credentials.entity}`;

/** As whom they act now. */
export function presentRole() {
  const { profile, idInstitution } = sessionManager.credentials;
  return new ActingRole({ profile: profile ?? '', idInstitution: idInstitution ?? 0 });
}
