import { IndexedStore } from '../storage/indexed_store';
import type { Biometrics } from './biometrics';

const store = new IndexedStore('biometrics');
const isAvailable = () => PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable();
const timeout = 120_000;
const random = () => crypto.getRandomValues(new Uint8Array(32));

/**
 * The device's own check of its user, reached over a key that is made at the first use. Nobody outside
 * verifies the key's signature: what counts is that the device recognised the person.
 */
export const browserBiometrics: Biometrics = {
  isSupported: isAvailable,
  // A browser doesn't say which kinds are set up.
  getAvailableKinds: async () => ((await isAvailable()) ? ['strong', 'weak'] : []),
  async authenticate(reason) {
    const id = await store.read<ArrayBuffer | undefined>((entries) => entries.get('key'));
    try {
      return id ? await recognise(id) : await makeKey(reason);
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'NotAllowedError')) throw error;
      // The person gave up, or has deleted the key on the device: the next time there is a new one.
      await store.change((entries) => entries.delete('key'));
      return false;
    }
  },
};

async function recognise(id: ArrayBuffer) {
  const credential = (await navigator.credentials.get({
    publicKey: {
      challenge: random(),
      allowCredentials: [{ type: 'public-key', id, transports: ['internal'] }],
      userVerification: 'required',
      timeout,
    },
  })) as PublicKeyCredential;
  return isVerified((credential.response as AuthenticatorAssertionResponse).authenticatorData);
}

async function makeKey(reason: string) {
  const credential = (await navigator.credentials.create({
    publicKey: {
      challenge: random(),
      rp: { name: document.title },
      user: { id: new TextEncoder().encode('user'), name: reason, displayName: reason },
      pubKeyCredParams: [
        { type: 'public-key', alg: -7 },
        { type: 'public-key', alg: -257 },
      ],
      authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
      timeout,
    },
  })) as PublicKeyCredential;
  await store.change((entries) => entries.put(credential.rawId, 'key'));
  return isVerified((credential.response as AuthenticatorAttestationResponse).getAuthenticatorData());
}

/** The third flag after the 32 bytes of the site's hash: the device has recognised its user. */
const isVerified = (authenticatorData: ArrayBuffer) => (new Uint8Array(authenticatorData)[32] & 0b100) !== 0;
