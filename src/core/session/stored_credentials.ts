import { CredentialsModel } from '@/models/credentials.model';
import { platform } from '@/platform/platform';

/** The server that issued the credentials: they are never shown to another. */
const issuerKey = 'credentialsApiUrl';

export const storedCredentials = (
  credentials: CredentialsModel,
  apiUrl: string,
): Record<string, string | null> => ({
  credentialsEntity: credentials.entity,
  credentialsTokenType: credentials.tokenType,
  credentialsExpiresIn: String(credentials.expiresIn ?? 0),
  credentialsRefreshToken: credentials.refreshToken,
  credentialsAccessToken: credentials.accessToken,
  credentialsUsername: credentials.username,
  credentialsProfile: credentials.profile,
  idInstitutionKey: String(credentials.idInstitution ?? 0),
  [issuerKey]: apiUrl,
});

const integerOf = (text: string | null) => (text && /^-?\d+$/.test(text) ? Number(text) : 0);

/** Nobody's credentials when another server issued those that are stored. */
export async function readCredentials(apiUrl: string) {
  const read = (key: string) => platform.secureStorage.read(key);
  const issuer = await read(issuerKey);
  if (issuer !== null && issuer !== apiUrl) {
    return { credentials: CredentialsModel.empty, isFromElsewhere: true };
  }
  const credentials = new CredentialsModel({
    entity: await read('credentialsEntity'),
    tokenType: await read('credentialsTokenType'),
    expiresIn: integerOf(await read('credentialsExpiresIn')),
    refreshToken: await read('credentialsRefreshToken'),
    accessToken: await read('credentialsAccessToken'),
    username: await read('credentialsUsername'),
    profile: await read('credentialsProfile'),
    idInstitution: integerOf(await read('idInstitutionKey')),
  });
  return { credentials, isFromElsewhere: false };
}
