import { hkdf } from '@noble/hashes/hkdf.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { CryptoUtils } from '../../utils/crypto_utils';
import { AuthDeviceInfo } from './messages/auth';
import { type Command, type CommandToSend, group } from './messages/command';

/** Subtypes of the commands by which phone and band come to trust each other. */
const step = { nonce: 26, proof: 27, result: 5 };
const success = 1;

const nonceLength = 16;
const hmacLength = 32;

/** The band wants to know who it talks to, but treats every phone alike. */
const phone = { unknown1: 0, phoneApiLevel: 11, phoneName: 'Samsung', unknown3: 224, region: 'PT' };

interface Direction {
  key: Uint8Array;
  nonce: Uint8Array;
}

/** Phone and band prove to each other that they know the band's key, and agree on keys for the session. */
export class MiBand8Auth {
  authenticated = false;
  /** Phone and band have different keys. */
  refused = false;
  /** Whether payloads are encrypted from now on, in both directions. */
  encrypted = false;
  private secretKey: Uint8Array | null = null;
  private readonly phoneNonce = crypto.getRandomValues(new Uint8Array(nonceLength));
  /** Null until the band has proved itself. */
  private session: { fromBand: Direction; toBand: Direction } | null = null;

  constructor(private readonly log: (message: string) => void) {}

  /** Answers what the band has to be told first. */
  startEncryptedHandshake(secretKey: Uint8Array): CommandToSend {
    this.log('Auth step 1');
    this.secretKey = secretKey;
    return { type: group.auth, subtype: step.nonce, auth: { phoneNonce: { nonce: this.phoneNonce } } };
  }

  /** Answers what the band has to be told next, if anything. */
  handleAuthCommand({ subtype, auth }: Command): CommandToSend | null {
    if (subtype === step.nonce) return this.handleWatchNonce(auth.watchNonce);
    const isRefused = subtype === step.result && auth.status !== success;
    const isAccepted = subtype === step.proof || (subtype === step.result && !isRefused);
    if (isAccepted && this.session) {
      this.encrypted = subtype === step.proof;
      this.authenticated = true;
      this.log(`Authenticated, further communications are encrypted? ${this.encrypted}`);
    } else if (isRefused) {
      this.log('Could not authenticate');
      this.refused = true;
    } else {
      this.log(`Unexpected auth payload subtype ${subtype}`);
    }
    return null;
  }

  encrypt(plaintext: Uint8Array): Uint8Array {
    const { key, nonce } = this.session!.toBand;
    return CryptoUtils.encryptWithAESCCM(key, nonce, plaintext);
  }

  /** Null for bytes that the band did not encrypt, or not for this session. */
  decrypt(ciphertext: Uint8Array): Uint8Array | null {
    if (!this.session) return null;
    const { key, nonce } = this.session.fromBand;
    try {
      return CryptoUtils.decryptWithAESCCM(key, nonce, ciphertext);
    } catch (error) {
      this.log(`A payload can't be decrypted: ${error}`);
      return null;
    }
  }

  private handleWatchNonce(band: Command['auth']['watchNonce']): CommandToSend | null {
    this.log('Got watch nonce');
    if (band.nonce.length !== nonceLength || band.hmac.length !== hmacLength) {
      this.log('The watch nonce is incomplete');
      return null;
    }
    const { secretKey, phoneNonce } = this;
    if (!secretKey) return null;
    const session = deriveSession(secretKey, phoneNonce, band.nonce);
    const bandProof = hmac(sha256, session.fromBand.key, joined(band.nonce, phoneNonce));
    if (String(bandProof) !== String(band.hmac)) {
      this.log('Watch hmac mismatch');
      this.refused = true;
      return null;
    }
    this.session = session;
    const encryptedNonces = hmac(sha256, session.toBand.key, joined(phoneNonce, band.nonce));
    const encryptedDeviceInfo = this.encrypt(AuthDeviceInfo.writeToBuffer(phone));
    return {
      type: group.auth,
      subtype: step.proof,
      auth: { authStep3: { encryptedNonces, encryptedDeviceInfo } },
    };
  }
}

function deriveSession(secretKey: Uint8Array, phoneNonce: Uint8Array, bandNonce: Uint8Array) {
  const purpose = new TextEncoder().encode('miwear-auth');
  const derived = hkdf(sha256, secretKey, joined(phoneNonce, bandNonce), purpose, 64);
  // Nothing counts the payloads: all of a session have the same nonce.
  const nonceAt = (start: number) => joined(derived.subarray(start, start + 4), new Uint8Array(8));
  return {
    fromBand: { key: derived.slice(0, 16), nonce: nonceAt(32) },
    toBand: { key: derived.slice(16, 32), nonce: nonceAt(36) },
  };
}

const joined = (one: Uint8Array, other: Uint8Array) => new Uint8Array([...one, ...other]);
