/*
 * Runs the driver of the Mi Band 3 against a simulated band and phone under a fake clock. A test
 * lets the band note some minutes, performs a reading and compares what the driver tells, what the
 * band was sent and whether the link is closed. Band and phone live in shared variables that are
 * replaced before each test, and within a test wherever a fresh start is needed. What the phone
 * remembers between two readings is therefore part of what is tested. The later tests fix the
 * evening at which the minutes begin, so that times can be compared as text.
 */
import { addMinutes } from 'date-fns';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { MiBand3, type Minute } from '../../../simulator/devices/mi_band3';
import { BluetoothDeviceTypeEnum } from '../bluetooth_device_type';
import { phoneNear, startDriver } from '../testing/measuring_run';
import { convertByteListToDate, convertDateToByteList, getUserInfo } from './mi_band_settings';

const key = '00112233445566778899aabbccddeeff';
let band: MiBand3;
let phone: TestPlatform;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-03-05T10:00:01') });
  vi.stubEnv('VITE_BAND_PAIRING_KEY', key);
  unpack();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/** A new band, and a phone that knows none. */
function unpack() {
  band = new MiBand3('02:00:00:00:0B:A3');
  phone = phoneNear(band);
  band.switchOn();
}

const hex = (bytes: Iterable<number>) => Buffer.from([...bytes]).toString('hex');
/**
 * A minute is kind, intensity, steps and heart rate, in this order. The entries share one array,
 * so they must not be changed singly.
 */
const walking = (minutes: number, steps = 5): Minute[] => new Array(minutes).fill([1, 40, steps, 0]);

/** For one reading, as the measurement screen allows it. */
const limitMs = 6 * 60_000;

/** The hints to confirm the pairing come with it. */
async function read(options = {}) {
  const run = startDriver(band, BluetoothDeviceTypeEnum.miBand3, options);
  // A start that fails must still release the band, or the next reading would find it taken.
  run.start.catch(() => run.driver.disconnect());
  const hints: number[] = [];
  run.driver.messageStream.listen(({ type, value }) => type === 'miBandAuth' && hints.push(value));
  // Moves the fake clock on by the full six minutes, however early the reading ends. Later
  // expectations count on that.
  await vi.advanceTimersByTimeAsync(limitMs);
  return { ...run, hints };
}

// 22 minutes of 5 steps fill two windows of 11, hence 55 twice. The hint 1 asks for the tap and 0
// takes it back, so a known band brings just the 0.
test('a band is paired once, and then knows the phone', async () => {
  band.note(walking(22));
  const first = await read();
  expect(first.readings).toEqual([{ BSC: '55' }, { BSC: '55' }]);
  expect([first.hints, first.driver.doneReading, band.isConnected]).toEqual([[1, 0], true, false]);
  expect(hex(band.written[0])).toBe(`0100${key}`);
  // The decimal form of the key's second to fifth bytes, 11 22 33 44, as a logged frame would show
  // them.
  expect(await phone.logFile.readAll()).not.toContain('17, 34, 51, 68');

  const second = await read();
  expect([second.hints, hex(band.written[0])]).toEqual([[0], '0200']);
  expect(second.readings).toEqual([{ marker: 'noData' }]);
});

const stepsOf = (readings: Record<string, string>[]) =>
  readings.reduce((sum, { BSC }) => sum + Number(BSC ?? 0), 0);

// The first reading moves the clock by six minutes, so 116 noted minutes hold six new ones. The
// logout in between must not reset the date of the last reading.
test('minutes that pass while the band is being read come the next time, whoever is signed in then', async () => {
  band.note(walking(110, 1));
  band.change({ delayMs: 2000 });
  const first = await read();
  expect(stepsOf(first.readings)).toBe(110);
  await sessionManager.logOut();
  band.note(walking(110 + limitMs / 60_000, 1));
  expect(stepsOf((await read()).readings)).toBe(limitMs / 60_000);
});

// Hits one packet after another, each time with a new band and phone. A reading tells all 600
// steps and is done, or tells none and leaves them to the next.
test.each(['loseLink', 'refuse', 'silence', 'damage'] as const)(
  'every step is told once, even if a packet meets this: %s',
  async (mishap) => {
    for (let packet = 1; packet <= 26; packet += 1) {
      unpack();
      band.measure({ sleep: 0, steps: 600 });
      band.change({ fault: { packet, mishap } });
      const { driver, readings } = await read();
      // Ends what the mishap may have left open before the band is repaired.
      await driver.disconnect();
      await vi.advanceTimersByTimeAsync(1000);
      band.change({ fault: null });
      const what = `packet ${packet}`;
      expect(stepsOf(readings), what).toBe(driver.doneReading ? 600 : 0);
      if (driver.doneReading) continue;
      let next = await read();
      // What was damaged may have been the answer to the pairing.
      if (!next.driver.doneReading) next = await read();
      expect(stepsOf(next.readings), what).toBe(600);
    }
  },
);

// The link is still there 15 seconds after the start and gone by 25, well before the six minutes
// are over.
test('a band that falls silent half-way is soon let go', async () => {
  band.note(walking(110));
  band.change({ fault: { packet: 25, mishap: 'silence' } });
  startDriver(band, BluetoothDeviceTypeEnum.miBand3);
  await vi.advanceTimersByTimeAsync(15_000);
  expect([band.isConnected, band.packets.length]).toEqual([true, 25]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(band.isConnected).toBe(false);
});

// With keeps set to false, the date of the last reading must not move on either, and the same 55
// steps come again.
test("what never reached the phone's disk is told again", async () => {
  band.note(walking(11));
  expect((await read({ keeps: false })).readings).toEqual([{ BSC: '55' }]);
  expect((await read()).readings).toEqual([{ BSC: '55' }]);
});

// Needs three readings: one pairs, one is refused and stores that fact, and one pairs again with
// the hint to tap.
test('a band that was reset is paired anew', async () => {
  await read();
  band.key = null;
  const refused = await read();
  expect([refused.readings, refused.driver.doneReading, band.isConnected]).toEqual([[], false, false]);
  expect(await read()).toMatchObject({ hints: [1, 0], driver: { doneReading: true } });
});

// Six minutes are enough for the one minute that the driver waits for a tap.
test('a band that nobody taps is let go', async () => {
  band.isTapped = false;
  const { driver, readings } = await read();
  expect([readings, driver.doneReading, band.isConnected]).toEqual([[], false, false]);
});

// The empty list of packets shows that the band was not even contacted.
test('without a key to pair with, the person learns why nothing comes', async () => {
  vi.stubEnv('VITE_BAND_PAIRING_KEY', '');
  const { driver, readings } = await read();
  expect([readings, driver.doneReading, band.packets]).toEqual([[{ marker: 'noKey' }], true, []]);
});

test('the band learns the time and who wears it', () => {
  const date = new Date(2024, 2, 5, 14, 7, 9);
  const zone = vi.spyOn(date, 'getTimezoneOffset');
  // JavaScript counts offsets negative east of Greenwich, and the byte has the opposite sign: 180
  // gives -12, written f4.
  const zones = { '-60': '04', '-330': '14', '180': 'f4', '0': '00' };
  for (const [offset, byte] of Object.entries(zones)) {
    zone.mockReturnValue(Number(offset));
    // The year comes low byte first: e807 is 0x07e8, 2024. With seconds, 09 is followed by 02 for
    // Tuesday.
    expect(hex(convertDateToByteList(date))).toBe(`e80703050e0700${byte}`);
    expect(hex(convertDateToByteList(date, { withSeconds: true }))).toBe(`e80703050e0709020000${byte}`);
  }
  const bytes = convertDateToByteList(date);
  // The list is read from index 1, past the 9 in front. It carries no seconds, so 14:07:09 comes
  // back as 14:07.
  expect(convertByteListToDate(new Uint8Array([9, ...bytes]), 1)).toEqual(new Date(2024, 2, 5, 14, 7));
  // The last four bytes are left open.
  expect(hex(getUserInfo())).toMatch(/^4f0000d007010100af005046.{8}$/);
});

const minutes = (count: number, ...minute: Minute): Minute[] => new Array(count).fill(minute);

/** What is told of these minutes, of which the first was at ten in the evening: `['22:30:00', '70.0']`. */
async function toldOf(...parts: Minute[][]) {
  const noted = parts.flat();
  // Sets the clock to the end of the noted minutes, so a longer list means a later reading of the
  // same evening.
  vi.setSystemTime(addMinutes(new Date('2024-03-04T22:00:01'), noted.length));
  band.note(noted);
  const { records } = await read();
  return records.map(({ date, data }) => [date.slice(11, 19), ...data]);
}

// 61 minutes make a window, dated at the mean of its counted minutes. The two left over are
// minutes 61 and 62, hence 23:01:30 and a rate of 80.5.
test('heart rates are averaged by the hour', async () => {
  expect(await toldOf(minutes(61, 1, 9, 0, 70), minutes(1, 1, 9, 0, 81), minutes(1, 1, 9, 0, 80))).toEqual([
    ['22:30:00', '70.0'],
    ['23:01:30', '80.5'],
  ]);
  unpack();
  // 0, 10 and 255 are no rates; 11 and 254 lie just inside the limits. Their mean is 132.5, and
  // minutes 3 and 4 give 22:03:30.
  const rates = [0, 10, 255, 11, 254].map((rate): Minute => [1, 9, 0, rate]);
  expect(await toldOf(rates)).toEqual([['22:03:30', '132.5']]);
});

// Windows end at minutes 10 and 21. The 23rd minute stands alone and gets the time of the reading.
test('steps are told every eleven minutes, and the rest as of now', async () => {
  expect(await toldOf(minutes(23, 1, 9, 5, 0))).toEqual([
    ['22:10:00', '55'],
    ['22:21:00', '55'],
    [expect.stringMatching(/^22:23:/), '5'],
  ]);
});

const walk = minutes(11, 1, 40, 100, 0);
const still = (count: number) => minutes(count, 0x70, 0, 0, 0);
const restless = (count: number) => minutes(count, 0x70, 12, 0, 0);
/**
 * 200 minutes. Someone counts as deeply asleep from the fourteenth still minute on.
 */
const night = [...still(60), ...restless(40), ...still(60), ...restless(40)];
/**
 * A night has a time and three values, other records a time and one.
 */
const nightsIn = (told: string[][]) => told.filter(({ length }) => length === 4);

test.each([
  ['after a walk', [walk, night]],
  ['from the first minute on', [night]],
])('a night %s has each minute once', async (_, parts) => {
  const [[, light, deep, awake], ...others] = nightsIn(await toldOf(...parts, walk));
  expect([others, awake]).toEqual([[], '0']);
  // The minute in which someone stirs counts for neither; waking up takes one.
  expect(Math.abs(Number(light) + Number(deep) - night.length)).toBeLessThan(4);
  // An hour of stillness yields 57 deep minutes, less the 2 taken back when the wearer stirs:
  // twice 55 is 110.
  expect(Number(deep)).toBeGreaterThan(100);
});

test('a night during which the band is read comes whole the next time, and nothing else comes twice', async () => {
  const whole = [walk, night, walk];
  const atOnce = await toldOf(...whole);
  // The cuts fall before sleep shows (5 and 12 minutes), after the first restless part (100) and
  // shortly before getting up (195).
  for (const minutesBefore of [5, 12, 100, 195]) {
    unpack();
    const before = await toldOf(walk, night.slice(0, minutesBefore));
    const after = await toldOf(...whole);
    expect(nightsIn(before)).toEqual([]);
    expect(nightsIn(after)).toEqual(nightsIn(atOnce));
    // Both readings together tell as many records as one reading at the end, so none was repeated
    // or lost.
    expect([...before, ...after]).toHaveLength(atOnce.length);
    expect(nightsIn(await toldOf(...whole, still(5)))).toEqual([]);
  }
});

// The first reading takes place on 6 March at 22:00, and the second asks from the 5th at 22 hours,
// which is 0x16.
test('of somebody who never gets up the band is asked for one day again, not for all their life', async () => {
  const days = (count: number) => still(count * 24 * 60);
  await toldOf(days(2));
  await toldOf(days(3));
  const [, , , , , request] = band.written;
  expect(hex(request)).toMatch(/^0101e807030516/);
});
