import { decryptText, encryptText, type Sealed } from '../storage/encryption';
import { IndexedStore } from '../storage/indexed_store';
import type { SecureStorage } from './secure_storage';

const keys = new IndexedStore('secrets_key');
const secrets = new IndexedStore('secrets');

/** Each secret is encrypted with a key that the browser uses for us, but never hands out. */
export const browserSecureStorage: SecureStorage = {
  async read(name) {
    const sealed = await secrets.read<Sealed | undefined>((entries) => entries.get(name));
    return sealed ? decryptText(await deviceKey(), sealed, name) : null;
  },
  write: (name, value) => browserSecureStorage.writeAll({ [name]: value }),
  async writeAll(values) {
    const sealed = await seal(values);
    await secrets.change((entries) => {
      for (const [name, secret] of sealed) {
        if (secret) entries.put(secret, name);
        else entries.delete(name);
      }
    });
  },
  keepOnly: (names) => secrets.keepOnly(names),
};

type SealedSecret = readonly [name: string, sealed: Sealed | null];

async function seal(values: Record<string, string | null>): Promise<SealedSecret[]> {
  const key = await deviceKey();
  return Promise.all(
    Object.entries(values).map(
      async ([name, value]) => [name, value === null ? null : await encryptText(key, value, name)] as const,
    ),
  );
}

let deviceKeyRead: Promise<CryptoKey> | undefined;

function deviceKey(): Promise<CryptoKey> {
  deviceKeyRead ??= readDeviceKey().catch((error) => {
    deviceKeyRead = undefined;
    throw error;
  });
  return deviceKeyRead;
}

async function readDeviceKey(): Promise<CryptoKey> {
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  let key = fresh;
  // Whichever context comes first makes the key; the others take it over.
  await keys.changeFound<CryptoKey | undefined>(
    (entries) => entries.get('device'),
    (entries, found) => {
      if (found) key = found;
      else entries.put(fresh, 'device');
    },
  );
  return key;
}
