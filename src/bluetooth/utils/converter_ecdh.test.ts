import { createECDH, type ECDH } from 'node:crypto';
import { expect, test } from 'vitest';
import { newKeys, sharedPoint } from '../../../simulator/devices/binary_curve';
import { ConverterECDH } from './converter_ecdh';

const ecdh = new ConverterECDH();

// Others write 21 bytes for each coordinate, the highest first, after a byte that says so.

const asBandsDo = (coordinate: Buffer) =>
  Buffer.concat([Buffer.alloc(24 - coordinate.length), coordinate]).reverse();
const pointOf = (other: ECDH) => {
  const point = other.getPublicKey();
  return Buffer.concat([point.subarray(1, 22), point.subarray(22)].map(asBandsDo));
};
const asOthersDo = (point: Uint8Array) =>
  Buffer.concat([
    Buffer.from([4]),
    ...[0, 24].map((start) => Buffer.from(point.slice(start, start + 21)).reverse()),
  ]);

const hex = (bytes: Iterable<number> | null) => Buffer.from([...(bytes ?? [])]).toString('hex');

function newOther() {
  const other = createECDH('sect163r2');
  other.generateKeys();
  return other;
}

test('phone and emulated band agree with everybody on the secret, each by its own arithmetic', () => {
  for (let round = 0; round < 10; round += 1) {
    const [other, privateKey] = [newOther(), crypto.getRandomValues(new Uint8Array(24))];
    const publicKey = ecdh.generatePublicKey(privateKey)!;
    const secret = other.computeSecret(asOthersDo(publicKey));
    const shared = ecdh.generateSharedKey(privateKey, pointOf(other));
    expect(hex(shared!.subarray(0, 24))).toBe(hex(asBandsDo(secret)));

    const band = newKeys();
    const secretOfBand = other.computeSecret(asOthersDo(new Uint8Array(band.point)));
    const sharedByBand = sharedPoint(band.secret, [...pointOf(other)]);
    expect(hex(sharedByBand!.slice(0, 24))).toBe(hex(asBandsDo(secretOfBand)));
  }
});

test('a public key is the published point, taken as often as the private key says', () => {
  const other = createECDH('sect163r2');
  const privateKey = Uint8Array.from({ length: 24 }, (_, index) => index + 1);
  // What lies above the 162nd bit doesn't count.
  const counted = privateKey.slice(0, 21);
  counted[20] &= 3;
  other.setPrivateKey(Buffer.from(counted).reverse());
  expect(hex(ecdh.generatePublicKey(privateKey))).toBe(hex(pointOf(other)));
});

test('keys that would give the secret away are refused', () => {
  const smallKey = new Uint8Array(24);
  smallKey[9] = 0xff;
  expect(ecdh.generatePublicKey(smallKey)).toBeNull();
  smallKey[10] = 1;
  expect(ecdh.generatePublicKey(smallKey)).not.toBeNull();
  const point = pointOf(newOther());
  point[30] ^= 1;
  for (const wrong of [point, new Uint8Array(48)]) {
    expect(ecdh.generateSharedKey(smallKey, wrong)).toBeNull();
    expect(sharedPoint(newKeys().secret, [...wrong])).toBeNull();
  }
});
