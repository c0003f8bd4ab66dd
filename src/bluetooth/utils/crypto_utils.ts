import { cbc, ctr, ecb } from '@noble/ciphers/aes.js';

const blockLength = 16;
const tagLength = 4;

export const CryptoUtils = {
  /** Whole blocks of 16 bytes, each encrypted on its own: what the fitness bands understand. */
  encryptAES: (data: Uint8Array, key: Uint8Array): Uint8Array =>
    ecb(key, { disablePadding: true }).encrypt(data),

  /** AES-CCM with a nonce of 12 bytes. The four bytes that are added prove that nothing has been changed. */
  encryptWithAESCCM(key: Uint8Array, nonce: Uint8Array, plaintext: Uint8Array): Uint8Array {
    const [tag, ciphertext] = cross(key, nonce, checksumOf(key, nonce, plaintext), plaintext);
    return joined(ciphertext, tag);
  },

  /** Fails when the bytes were encrypted with another key or nonce, or have been changed since. */
  decryptWithAESCCM(key: Uint8Array, nonce: Uint8Array, ciphertext: Uint8Array): Uint8Array {
    const end = ciphertext.length - tagLength;
    if (end < 0) throw new RangeError('The bytes are shorter than their tag');
    const [tag, plaintext] = cross(key, nonce, ciphertext.subarray(end), ciphertext.subarray(0, end));
    const expected = checksumOf(key, nonce, plaintext);
    if (tag.some((byte, index) => byte !== expected[index])) throw new Error('The tag is another one');
    return plaintext;
  },
};

/** The way from plain to encrypted bytes and back is the same. The tag takes the first block for itself. */
function cross(key: Uint8Array, nonce: Uint8Array, tag: Uint8Array, bytes: Uint8Array) {
  const firstCounter = joined([2], nonce, [0, 0, 0]);
  const crossed = ctr(key, firstCounter).encrypt(joined(tag, new Uint8Array(blockLength - tagLength), bytes));
  return [crossed.slice(0, tagLength), crossed.slice(blockLength)];
}

/** The last block of a chain that begins with the nonce and the length. */
function checksumOf(key: Uint8Array, nonce: Uint8Array, bytes: Uint8Array) {
  const { length } = bytes;
  const start = joined([0x0a], nonce, [length >> 16, length >> 8, length]);
  const padding = new Uint8Array((blockLength - (length % blockLength)) % blockLength);
  const chain = cbc(key, new Uint8Array(blockLength), { disablePadding: true });
  return chain
    .encrypt(joined(start, bytes, padding))
    .slice(-blockLength)
    .slice(0, tagLength);
}

function joined(...parts: ArrayLike<number>[]) {
  const bytes = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0));
  let end = 0;
  for (const part of parts) {
    bytes.set(part, end);
    end += part.length;
  }
  return bytes;
}
