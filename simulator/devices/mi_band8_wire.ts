import { cbc, ecb } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';

// What the Mi Band 8 makes of bytes: protocol buffers, and encryption.

type Bytes = readonly number[];

const varint = (value: number): number[] =>
  value < 0x80 ? [value] : [(value & 0x7f) | 0x80, ...varint(Math.floor(value / 0x80))];

/** A field with a number, or with bytes, which may be other fields. */
export const field = (no: number, value: number | Bytes) =>
  typeof value === 'number'
    ? [...varint(no * 8), ...varint(value)]
    : [...varint(no * 8 + 2), ...varint(value.length), ...value];

/** By their numbers. Fails on bytes that are no fields. */
export function fieldsOf(bytes: Bytes) {
  const fields = new Map<number, number | Bytes>();
  let position = 0;
  const take = (length: number) => {
    position += length;
    if (position > bytes.length) throw new RangeError('The message is cut short');
    return bytes.slice(position - length, position);
  };
  const takeNumber = (): number => {
    const [byte] = take(1);
    return byte < 0x80 ? byte : byte - 0x80 + 0x80 * takeNumber();
  };
  while (position < bytes.length) {
    const key = takeNumber();
    const kind = key % 8;
    if (kind !== 0 && kind !== 2 && kind !== 5)
      throw new RangeError(`The band has no fields of kind ${kind}`);
    fields.set(Math.floor(key / 8), kind === 0 ? takeNumber() : take(kind === 5 ? 4 : takeNumber()));
  }
  return fields;
}

/** What is found on the way through fields within fields; null where the way ends. */
export function fieldAt(bytes: Bytes, ...way: number[]) {
  let found: number | Bytes | undefined = bytes;
  for (const no of way) {
    if (typeof found !== 'object') return null;
    found = fieldsOf(found).get(no);
  }
  return found ?? null;
}

export const proofOf = (key: Bytes, ...parts: Bytes[]) => [
  ...hmac(sha256, new Uint8Array(key), new Uint8Array(parts.flat())),
];

const purpose = [...'miwear-auth'].map((letter) => letter.charCodeAt(0));

/** The keys and nonces of a session. */
export function agreedOn(secret: Bytes, phoneNonce: Bytes, bandNonce: Bytes) {
  const root = proofOf([...phoneNonce, ...bandNonce], secret);
  const first = proofOf(root, purpose, [1]);
  const second = proofOf(root, first, purpose, [2]);
  return {
    toPhone: { key: first.slice(0, 16), nonce: second.slice(0, 4) },
    fromPhone: { key: first.slice(16), nonce: second.slice(4, 8) },
  };
}

type Direction = ReturnType<typeof agreedOn>['toPhone'];

const blockLength = 16;
const tagLength = 4;

/** AES in the mode that the standards call CCM. */
function cipherOf({ key, nonce }: Direction) {
  const block = (flags: number, number: number) => [
    flags,
    ...nonce,
    ...new Array(8).fill(0),
    ...[number >> 16, number >> 8, number].map((byte) => byte & 0xff),
  ];
  /** What every byte is crossed with, on both ways. The first block is for the tag. */
  const streamFor = (length: number) => {
    const blocks = Array.from({ length: 1 + Math.ceil(length / blockLength) }, (_, index) => block(2, index));
    return ecb(new Uint8Array(key), { disablePadding: true }).encrypt(new Uint8Array(blocks.flat()));
  };
  const cross = (bytes: Bytes) => {
    const stream = streamFor(bytes.length).subarray(blockLength);
    return bytes.map((byte, index) => byte ^ stream[index]);
  };
  const tagOf = (plain: Bytes) => {
    const filler = new Array((blockLength - (plain.length % blockLength)) % blockLength).fill(0);
    const chain = cbc(new Uint8Array(key), new Uint8Array(blockLength), { disablePadding: true });
    const sum = chain.encrypt(new Uint8Array([...block(10, plain.length), ...plain, ...filler]));
    const stream = streamFor(0);
    return [...sum.slice(-blockLength)].slice(0, tagLength).map((byte, index) => byte ^ stream[index]);
  };
  return { cross, tagOf };
}

export function encrypt(direction: Direction, plain: Bytes) {
  const { cross, tagOf } = cipherOf(direction);
  return [...cross(plain), ...tagOf(plain)];
}

/** Null for what was not encrypted for this session. */
export function decrypt(direction: Direction, bytes: Bytes) {
  const { cross, tagOf } = cipherOf(direction);
  const plain = cross(bytes.slice(0, -tagLength));
  return String(tagOf(plain)) === String(bytes.slice(-tagLength)) ? plain : null;
}
