import { expect, test } from 'vitest';
import { ByteReader, ByteUtils } from './byte_utils';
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
