import { ecb } from '@noble/ciphers/aes.js';

export const CryptoUtils = {
  /** Whole blocks of 16 bytes, each encrypted on its own: what the fitness bands understand. */
  encryptAES: (data: Uint8Array, key: Uint8Array): Uint8Array =>
    ecb(key, { disablePadding: true }).encrypt(data),
};
