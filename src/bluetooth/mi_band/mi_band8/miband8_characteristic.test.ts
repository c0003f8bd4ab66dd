import { expect, test } from 'vitest';
import { Command } from './messages/command';
import { MiBand8Auth } from './mi_band8_auth';
import { Miband8Characteristic } from './miband8_characteristic';

const bytesOf = (hex: string) => new Uint8Array(Buffer.from(hex.replaceAll(' ', ''), 'hex'));
const hex = (bytes: Uint8Array | null) => bytes && Buffer.from(bytes).toString('hex');

/** What the phone writes, and the payloads that arrive. */
function open() {
  const written: (string | null)[] = [];
  const payloads: (string | null)[] = [];
  const channel = new Miband8Characteristic({
    auth: new MiBand8Auth(() => {}),
    write: async (frame) => void written.push(hex(frame)),
    log: () => {},
    handler: (payload) => void payloads.push(hex(payload)),
  });
  return { channel, written, payloads };
}

const start = '0000 00 00 0200';
const isStarted = '00000101';
const isWhole = '00000100';

test.each([
  ['a single frame', ['0000 02 02 08011005'], ['00000300'], ['08011005']],
  ['two chunks', [start, '0100 aa', '0200 bb'], [isStarted, isWhole], ['aabb']],
  ['a lost chunk', [start, '0200 bb', '0100 aa'], [isStarted], [null]],
  ['a chunk that came twice', [start, '0100 aa', '0100 aa', '0200 bb'], [isStarted], [null]],
  [
    'chunks that begin anew',
    [start, '0100 aa', start, '0100 cc', '0200 dd'],
    [isStarted, isStarted, isWhole],
    ['ccdd'],
  ],
  ['chunks that nobody announced', ['0100 aa', '0200 bb'], [], []],
  ['encrypted chunks before there is a key', ['0000 00 01 0100', '0100 aa'], [], []],
  ['an encrypted frame before there is a key', ['0000 02 01 aabbccddee'], ['00000300'], [null]],
  ['what is not for the phone', ['0000 03 05', '0000 01 01', '0000 07 00'], [], []],
  ['frames that are cut short', ['', '00', '0000', '000002', '0000 00 00 02', '0100'], [], []],
])('%s', (_, frames, written, payloads) => {
  const { channel, ...seen } = open();
  for (const frame of frames) channel.onCharacteristicChanged(bytesOf(frame));
  expect(seen).toEqual({ written, payloads });
});

test('a command is written in one frame, or not at all', async () => {
  const { channel, written } = open();
  await channel.write({ type: 8, subtype: 2 });
  expect(written).toEqual(['0000020208081002']);
  const health = { activityRequestFileIds: new Uint8Array(300) };
  await expect(channel.write({ type: 8, health })).rejects.toThrow('too many');
});

test.each([
  [{ type: 1, subtype: 27 }, false],
  [{ type: 1, subtype: 5, auth: { status: 1 } }, false],
  [{ type: 1, subtype: 5, auth: { status: 2 } }, true],
  [
    { type: 1, subtype: 26, auth: { watchNonce: { nonce: new Uint8Array(16), hmac: new Uint8Array(32) } } },
    true,
  ],
  [{ type: 1, subtype: 26 }, false],
])('a band that has not proved itself is not trusted, whatever it says: %j', (command, refused) => {
  const auth = new MiBand8Auth(() => {});
  auth.startEncryptedHandshake(new Uint8Array(16));
  expect(auth.handleAuthCommand(Command.fromBuffer(Command.writeToBuffer(command)))).toBeNull();
  expect(auth).toMatchObject({ authenticated: false, encrypted: false, refused });
});
