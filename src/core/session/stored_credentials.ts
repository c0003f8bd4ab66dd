import { CredentialsModel } from '@/models/credentials.model';
import { secureStorageRepository } from './secure_storage.repository';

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
  const keys = Object.keys(storedCredentials(CredentialsModel.empty, apiUrl));
  const values = await Promise.all(keys.map((key) => secureStorageRepository.read(key)));
  const stored = Object.fromEntries(keys.map((key, index) => [key, values[index]]));
  const issuer = stored[issuerKey];
  if (issuer !== null && issuer !== apiUrl) {
    return { credentials: CredentialsModel.empty, isFromElsewhere: true };
  }
  const credentials = new CredentialsModel({
    entity: stored.credentialsEntity,
    tokenType: stored.credentialsTokenType,
    expiresIn: integerOf(stored.credentialsExpiresIn),
    refreshToken: stored.credentialsRefreshToken,
    accessToken: stored.credentialsAccessToken,
    username: stored.credentialsUsername,
    profile: stored.credentialsProfile,
    idInstitution: integerOf(stored.idInstitutionKey),
  });
  return { credentials, isFromElsewhere: false };
}
