import { createCipheriv } from 'node:crypto';
import { expect, test } from 'vitest';
import { ByteReader, ByteUtils } from './byte_utils';
import { ChunkedDecoder } from './chunked_decoder';
import { ConverterCRC32 } from './converter_crc32';
import { CryptoUtils } from './crypto_utils';

const { hexStringToByteArray } = ByteUtils;
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

test('a frame is read from its start to its end', () => {
  const frame = hexStringToByteArray('01020384FFFF7f0506');
  const reader = new ByteReader(frame, true);
  expect([reader.getInt32(), reader.getInt16(), reader.getInt8()]).toEqual([0x84030201, 65535, 0x7f]);
  expect([hex(reader.getBytes(0)), hex(reader.getRemaining()), hex(reader.getRemaining())]).toEqual([
    '',
    '0506',
    '',
  ]);
  expect(() => reader.getInt8()).toThrow(RangeError);
  expect(new ByteReader(frame, false).getInt32()).toBe(0x01020384);
  expect(hex(frame)).toBe('01020384ffff7f0506');
});

test.each([
  ['0g', SyntaxError],
  ['0x12', SyntaxError],
  ['123', RangeError],
])('%s is no list of bytes', (text, error) => {
  expect(() => hexStringToByteArray(text)).toThrow(error);
});

test('the checksum is the published one', () => {
  const digits = new TextEncoder().encode('123456789 and more');
  const converter = new ConverterCRC32();
  expect([converter.getCRC32(digits, 9), converter.getCRC32(digits, 0)]).toEqual([0xcbf43926, 0]);
});

test('blocks are encrypted as the standard shows it, each on its own', () => {
  const key = hexStringToByteArray('000102030405060708090a0b0c0d0e0f');
  const block = '00112233445566778899aabbccddeeff';
  const encrypted = '69c4e0d86a7b0430d8cdb78070b4c55a';
  expect(hex(CryptoUtils.encryptAES(hexStringToByteArray(block + block), key))).toBe(encrypted + encrypted);
  expect(() => CryptoUtils.encryptAES(new Uint8Array(15), key)).toThrow();
});

test.each([1, 15, 16, 17, 700])('%d bytes are encrypted with proof as others do it', (length) => {
  const random = (count: number) => crypto.getRandomValues(new Uint8Array(count));
  const [key, nonce, plaintext] = [random(16), random(12), random(length)];
  const other = createCipheriv('aes-128-ccm', key, nonce, { authTagLength: 4 });
  const expected = hex(other.update(plaintext)) + hex(other.final()) + hex(other.getAuthTag());
  const encrypted = CryptoUtils.encryptWithAESCCM(key, nonce, plaintext);
  expect(hex(encrypted)).toBe(expected);
  expect(hex(CryptoUtils.decryptWithAESCCM(key, nonce, encrypted))).toBe(hex(plaintext));
  for (const changed of [0, length]) {
    const wrong = encrypted.map((byte, index) => (index === changed ? byte ^ 1 : byte));
    expect(() => CryptoUtils.decryptWithAESCCM(key, nonce, wrong)).toThrow();
  }
  expect(() => CryptoUtils.decryptWithAESCCM(key, nonce, encrypted.subarray(0, 3))).toThrow(RangeError);
});

const whole = '0307000900030000001500010203';

test.each([
  ['a short message', [whole], ['21: 010203']],
  ['a message of no bytes', ['0307000900000000001500'], ['21: ']],
  [
    'a message into which another one falls',
    ['0301000500040000001600aabb', whole, '0306000501ccdd'],
    ['22: aabbccdd'],
  ],
  ['a message with a gap', ['0301000500060000001600aabb', '0306000502eeff', whole], ['21: 010203']],
  ['a message that goes on too long', ['0307000500010000001600aabb', whole], ['21: 010203']],
  ['a message of four gigabytes', ['0307000500ffffffff1600aabb', whole], ['21: 010203']],
  ['an encrypted message', ['030f000500080000001600aabb', whole], ['21: 010203']],
  ['the end of a message without a start', ['0306000501ccdd', '04', whole], ['21: 010203']],
])('of %s exactly what is whole arrives', async (_, chunks, expected) => {
  const messages: string[] = [];
  const decoder = new ChunkedDecoder(async (type, payload) => void messages.push(`${type}: ${hex(payload)}`));
  for (const chunk of chunks) await decoder.decode(hexStringToByteArray(chunk));
  expect(messages).toEqual(expected);
});
