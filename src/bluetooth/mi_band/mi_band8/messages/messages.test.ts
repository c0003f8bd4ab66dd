/*
 * Pins the codec and the message tables to exact bytes, written as hex with spaces for the eye.
 * Values are written and read back, received bytes are read and written again, and broken bytes or
 * numbers out of range must throw. The last test walks through the exports of the message files
 * and checks their field numbers.
 */
import { expect, test } from 'vitest';
import * as auth from './auth';
import * as command from './command';
import * as contents from './contents';
import * as health from './health';
import * as notification from './notification';
import * as schedule from './schedule';
import * as system from './system';
import * as weather from './weather';

const { Command } = command;
const { TimeZone } = system;
const { AlarmDelete } = schedule;

/**
 * Buffer.from stops at the first pair that is not hex, so a typo in a row shortens the bytes
 * instead of failing here.
 */
const bytesOf = (hex: string) => new Uint8Array(Buffer.from(hex.replaceAll(' ', ''), 'hex'));
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

const phone = { unknown1: 0, phoneApiLevel: 11, phoneName: 'Samsung', unknown3: 224, region: 'PT' };
const today = { type: 8, subtype: 1, health: { activitySyncRequestToday: { unknown1: 0 } } };
const aFile = { type: 8, subtype: 3, health: { activityRequestFileIds: bytesOf('005e0965040200') } };
const forecast = { conditionRange: { from: -5, to: 5 }, sunriseSunset: { sunrise: 'ç' } };

// Numbers go out in groups of seven bits, lowest first: 300 is 2 * 128 + 44, hence ac 02. Signed
// ones are zigzagged, so -5 becomes 9 and 5 becomes 10.
test.each([
  ['a zero that was set', Command, today, '0808 1001 5204 2a02 0800'],
  ['bytes', Command, aFile, '0808 1003 5209 1207 005e0965040200'],
  ['a high field number', Command, { status: 1 }, 'a006 01'],
  ['a float and texts', auth.AuthDeviceInfo, phone, '0800 1500003041 1a0753616d73756e67 20e001 2a025054'],
  ['a double', health.WorkoutLocation, { longitude: -9.5 }, '19 00000000000023c0'],
  ['signed numbers', weather.ForecastEntry, forecast, '1204 0809 100a 2a04 0a02c3a7'],
  ['a list', AlarmDelete, { id: [1, 300] }, '0801 08ac02'],
])('%s is written as the band reads it', (_, type, values, expected) => {
  const written = type.writeToBuffer(values as never);
  expect(hex(written)).toBe(expected.replaceAll(' ', ''));
  expect(type.fromBuffer(written)).toEqual(values);
});

test('what was not sent reads as zero or empty, and is not written either', () => {
  const read = Command.fromBuffer(bytesOf('0801'));
  expect([read.subtype, read.auth.watchNonce.nonce, read.schedule.alarms.alarm]).toEqual([
    0,
    new Uint8Array(),
    [],
  ]);
  // The defaults read above are inherited, not the message's own, and writing looks at own fields
  // alone.
  expect(hex(Command.writeToBuffer(read))).toBe('0801');
});

// Unknown fields come out after the known ones, so their place may change but not their bytes.
// Packed ids 01 02 come out as 08 01 08 02, one tag for each.
test.each([
  ['a field that nobody knows', '2a0101 0808', '0808 2a0101'],
  ['a field of another type', '0a0101 1001', '1001 0a0101'],
  ['a group', '2b 0801 2c 0808', '0808 2b 0801 2c'],
  ['a field of a message inside', '1a03 100101', null],
  ['numbers in one field', '9a0106 2a040a020102', '9a0106 2a0408010802'],
  ['a message in two parts', '1a024001 1a03 3a0161', '1a05 3a0161 4001'],
])('%s is kept', (_, received, written) => {
  const write = () => hex(Command.writeToBuffer(Command.fromBuffer(bytesOf(received))));
  if (written === null) expect(write).toThrow();
  else expect(write()).toBe(written.replaceAll(' ', ''));
});

test.each(['00', '0a05aa', '08', '08ff', '1d0000', '2b0801', '2c', '5202 2a05'])(
  'the bytes %s are no message',
  (received) => expect(() => Command.fromBuffer(bytesOf(received))).toThrow(),
);

// The limits are exact: 2 ** 32 is the first number too big for uint32, 2 ** 31 the first for
// sint32.
test('a number that does not fit is refused', () => {
  expect(() => Command.writeToBuffer({ type: -1 })).toThrow("xiaomi.Command can't hold this type");
  expect(() => Command.writeToBuffer({ type: 2 ** 32 })).toThrow();
  expect(() => TimeZone.writeToBuffer({ dstOffset: 2 ** 31 })).toThrow();
});

test('the fields of every message rise, each with a number of its own', () => {
  const files = [auth, command, contents, health, notification, schedule, system, weather];
  const messages = files.flatMap((file) => Object.values(file)).filter((each) => 'fields' in each);
  expect(messages).toHaveLength(121);
  // Numbers 1, 3, 2 differ from their sorted copy, and 1, 1, 2 from the copy without doubles. The
  // comparator matters, as a plain sort would put 10 before 2.
  for (const { fields } of messages) {
    const numbers = Object.values(fields as Record<string, [number]>).map(([no]) => no);
    expect(numbers).toEqual([...new Set(numbers)].sort((one, other) => one - other));
  }
});
