/*
 * Builds activity files byte by byte, has readingsIn read them and compares the readings as short
 * texts. Every file carries an id that begins at 10:00; told wraps the content in it and picks the
 * period. The helpers minute, sample, packet and night write the content of the three kinds. Times
 * are local both when written and when told, so the expectations don't hang on the time zone of
 * the machine.
 */
import { expect, test } from 'vitest';
import type { DatedReading } from '../../generic_device.model';
import { XiaomiActivityFileId } from './activity_file_id';
import { readingsIn } from './activity_files';

const at = (time: string) => new Date(`2026-03-07T${time}`);
const bytesOf = (hex: string) => [...Buffer.from(hex.replaceAll(' ', ''), 'hex')];
/**
 * Four bytes, low byte first, as XiaomiActivityFileId reads its timestamp.
 */
const seconds = (date: Date) => {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(date.getTime() / 1000);
  return [...bytes];
};

/**
 * The subtype starts at the third bit: 0x18 >> 2 is 6, samples, and 0x20 >> 2 is 8, sleep. Type
 * and detail type stay 0.
 */
const flags = { minutes: 0x00, samples: 0x18, sleep: 0x20 };

/** What a file that began at ten is told as: "10:02 BHR 61". */
function told(
  kind: keyof typeof flags,
  version: number,
  content: number[],
  { since = at('10:00'), until = at('12:00') } = {},
) {
  // Seven bytes make exactly one id, so the list is not null.
  const [id] = XiaomiActivityFileId.listFrom(
    new Uint8Array([...seconds(at('10:00')), 0, version, flags[kind]]),
  )!;
  const period = { since, sleepSince: since, sleepFile: null, until };
  // Errors go to a log that drops them: a broken file shows only by the readings that are left.
  return readingsIn([{ id, content: new Uint8Array(content) }], period, () => {}).readings.map(briefly);
}

const clock = (date: Date) => date.toTimeString().slice(0, 5);
const briefly = ({ date, reading }: DatedReading) =>
  Array.isArray(reading)
    ? reading.map(({ start, end, stage }) => `${clock(start)}-${clock(end)} ${stage}`).join()
    : `${clock(date)} ${Object.entries(reading).flat().join(' ')}`;

/**
 * Ten bytes, the seven groups of versions 1 and 2. Steps fill the first two, low byte first; the
 * heart rate follows six bytes in. Version 3 needs two more bytes.
 */
const minute = (steps: number, heartRate = 0) => [steps, 0, 0, 0, 0, 0, heartRate, 0, 0, 0];
/**
 * Every group is there and all its contents count. Version 3 needs a fifth byte.
 */
const all = bytesOf('ffffffff');
const many = (count: number, record: number[]) => new Array<number[]>(count).fill(record).flat();

// A reading is dated at the mean start of the minutes that counted: rates at 10:00 and 10:02 give
// 61 at 10:01. Sixteen minutes from 10:00 average 10:07:30, cut to 10:07. In the longer minute,
// 0x40 sets the flag 0x4000, so 99 is skipped as an extra byte and 7 + 8 make 15.
test.each([
  [
    'steps and heart rates',
    2,
    [...all, ...minute(7, 60), ...minute(0), ...minute(0, 62)],
    ['10:00 BSC 7', '10:01 BHR 61'],
  ],
  ['a longer minute', 1, [...all, 7, 0x40, ...minute(0).slice(2), 99, ...minute(8)], ['10:00 BSC 15']],
  ['steps that do not count', 2, [...bytesOf('8e888888'), ...minute(7)], []],
  ['oxygen', 3, [...bytesOf('ffffffffff'), ...minute(0), 97, 0], ['10:00 BSO 97']],
  ['a heart rate that is none', 2, [...all, ...minute(0, 255), ...minute(0, 70)], ['10:01 BHR 70']],
  ['32 minutes', 2, [...all, ...many(32, minute(10))], ['10:07 BSC 160', '10:23 BSC 160']],
  ['a file that breaks off', 2, [...all, ...minute(7), 9, 0], ['10:00 BSC 7']],
  ['minutes without content', 2, bytesOf('00000000 0102'), []],
  ['another format', 4, [...all, ...minute(7)], []],
])('of the minutes: %s', (_, version, content, expected) => {
  expect(told('minutes', version, content)).toEqual(expected);
});

test.each([
  ['within minutes', '10:03:30', '10:07:59'],
  ['exactly when one ends', '10:03:00', '10:07:00'],
])('a minute counts when it is over, if the band is read %s', (_, ...moments) => {
  // Ten minutes with one step each, split 3 + 4 + 3 over the three readings: none is lost or told
  // twice. The minute from 10:03 ends at 10:04, so it waits for the second.
  const content = [...all, ...many(10, minute(1))];
  const [since, until] = moments.map(at);
  expect(told('minutes', 2, content, { until: since })).toEqual(['10:01 BSC 3']);
  expect(told('minutes', 2, content, { since, until })).toEqual(['10:04 BSC 4']);
  expect(told('minutes', 2, content, { since: until })).toEqual(['10:08 BSC 3']);
});

const sample = (time: string, kind: number, ...value: number[]) => [...seconds(at(time)), kind, ...value];

// 0x21 is kind 1 with a value of two bytes. Its 72 comes 45 seconds after the 70 and replaces it;
// the 75 comes more than a minute later and is a new measurement. Before kind 9, the 75 is still
// held back when reading fails, so only the 70 is told.
test.each([
  [
    'the last of each measurement',
    [sample('10:00:05', 0x11, 70), sample('10:00:50', 0x21, 72, 0), sample('10:05', 1, 75)],
    ['10:00 BHR 72', '10:05 BHR 75'],
  ],
  ['nothing but what can be', [sample('10:00', 1, 20), sample('10:05', 1, 200), sample('10:10', 2, 101)], []],
  [
    'none of the other kinds',
    [
      sample('10:00', 3, 50),
      sample('10:01', 4, 1, 2, 3, 4),
      sample('10:02', 5, 1, 2, 3, 4, 5, 6),
      sample('10:03', 2, 100),
    ],
    ['10:03 BSO 100'],
  ],
  [
    'only what is certain before a kind that nobody knows',
    [sample('10:00', 1, 70), sample('10:05', 1, 75), sample('10:06', 9, 1)],
    ['10:00 BHR 70'],
  ],
])('of the samples: %s', (_, samples, expected) => {
  // The 0 is the leading byte that the reader of samples skips.
  expect(told('samples', 1, [0, ...samples.flat()])).toEqual(expected);
});

/**
 * The length takes one byte, so the content must stay below 256 bytes.
 */
const packet = (time: string, kind: number, content: string) => {
  const bytes = bytesOf(content);
  return [...bytesOf('fbfafcff 00'), ...seconds(at(time)), 0, 0, 0, 0, 0, kind, 0, bytes.length, ...bytes];
};
const night = (flag: number, ...more: number[][]) => [
  flag,
  0,
  ...seconds(at('01:00')),
  ...seconds(at('11:00')),
  ...more.flat(),
];
/**
 * Four bits of stage, then twelve of minutes: 0x101e is LIGHT for 30, 0x203c DEEP for 60. The last
 * stage lasts until the wearer wakes at 11:00, not just its own 20 minutes.
 */
const stages = packet('02:00', 17, '101e 203c 3014');
const staged = ['02:00-02:30 LIGHT,02:30-03:30 DEEP,03:30-11:00 REM'];
const rates = bytesOf('0000 0200 00000000 3c3d');

test.each([
  ['without stages', 1, night(0), ['01:00-11:00 SLEEPING']],
  ['with stages', 3, night(0, stages), staged],
  [
    'with heart rates, oxygen and snoring',
    3,
    night(0x38, rates, rates, bytesOf('0000 0100 00000000 01020304'), stages),
    staged,
  ],
  ['with other flags', 4, night(0x18, [0], rates, rates, stages), staged],
  ['with snoring that the format has not', 2, night(0x28, rates, stages), staged],
  [
    'that begins with packets of other kinds',
    3,
    night(0, [1, 2], packet('03:00', 2, ''), packet('03:00', 16, '00'), stages),
    staged,
  ],
  ['that the band has corrected', 3, night(0, packet('05:00', 17, '003c'), stages), staged],
  [
    'that breaks off',
    3,
    night(0, stages, packet('04:00', 17, '0001 1001').slice(0, -1)),
    ['02:00-02:30 LIGHT,02:30-03:30 DEEP,03:30-04:00 REM,04:00-11:00 AWAKE'],
  ],
  ['of another format', 5, night(0), []],
])('a night %s', (_, version, content, expected) => {
  expect(told('sleep', version, content)).toEqual(expected);
});

// Waking at 11:00 plus two minutes must not lie after until, so 11:01:59 is too early. A night
// that ended exactly at sleepSince has been told already.
test('a night is told once it has been over for two minutes', () => {
  expect(told('sleep', 3, night(0), { until: at('11:01:59') })).toEqual([]);
  expect(told('sleep', 3, night(0), { until: at('11:02') })).toHaveLength(1);
  expect(told('sleep', 3, night(0), { since: at('11:00') })).toEqual([]);
});
