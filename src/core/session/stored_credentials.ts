import { CredentialsModel } from '@/models/credentials.model';
import { platform } from '@/platform/platform';
import { secureStorageRepository } from './secure_storage.repository';

/** Each field's name among the phone's secrets. */
const names = {
  entity: 'credentialsEntity',
  tokenType: 'credentialsTokenType',
  expiresIn: 'credentialsExpiresIn',
  refreshToken: 'credentialsRefreshToken',
  accessToken: 'credentialsAccessToken',
  username: 'credentialsUsername',
  profile: 'credentialsProfile',
  idInstitution: 'idInstitutionKey',
} as const;
type Field = keyof typeof names;
const fields = Object.keys(names) as Field[];

/** The server that issued the credentials: they are never shown to another. */
const issuerKey = 'credentialsApiUrl';

export type CredentialChanges = Partial<Pick<CredentialsModel, Field>>;

function secretsOf(credentials: CredentialChanges): Record<string, string | null> {
  const given = fields.filter((field) => credentials[field] !== undefined);
  return Object.fromEntries(given.map((field) => [names[field], textOf(credentials[field] ?? null, field)]));
}

const textOf = (value: string | number | null, field: Field) =>
  field === 'expiresIn' || field === 'idInstitution' ? String(value ?? 0) : (value as string | null);

const integerOf = (text: string | null) => (text && /^-?\d+$/.test(text) ? Number(text) : 0);

/** Nobody's credentials when another server issued those that are stored. */
export async function readCredentials(apiUrl: string) {
  const keys = [...Object.values(names), issuerKey];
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

/** Somebody has signed in: theirs take the place of whatever is stored. */
export async function storeCredentials(credentials: CredentialsModel, apiUrl: string) {
  await platform.windows.withSession(() =>
    secureStorageRepository.write({ ...secretsOf(credentials), [issuerKey]: apiUrl }),
  );
}

/** Runs the work while the stores hold the session with this refresh token, and can't change meanwhile. */
export function whileStored(refreshToken: string | null, work: () => Promise<unknown>): Promise<void> {
  return platform.windows.withSession(async () => {
    const stored = await secureStorageRepository.read(names.refreshToken);
    // Another window may have ended the session, or somebody else may have signed in there.
    if ((stored ?? '') === (refreshToken ?? '')) await work();
  });
}

/** For the end of a logout, which may have taken its time. It runs too where the session has gone already. */
export function unlessReplaced(refreshToken: string | null, work: () => Promise<unknown>): Promise<void> {
  return platform.windows.withSession(async () => {
    const stored = await secureStorageRepository.read(names.refreshToken);
    if (!refreshToken || !stored || stored === refreshToken) await work();
  });
}

/** Writes only what has changed, and only into the session that it belongs to. */
export const changeStored = (refreshToken: string | null, changes: CredentialChanges) =>
  whileStored(refreshToken, () => secureStorageRepository.write(secretsOf(changes)));
