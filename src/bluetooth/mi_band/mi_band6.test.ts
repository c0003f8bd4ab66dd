/*
 * Runs the drivers of the Mi Band 6 and 7 against simulated bands under a fake clock. A test
 * creates bands and a phone that knows none, lets the bands note minutes or oxygen values and
 * reads them one or more times. Since the phone remembers the dates of earlier readings, most of
 * the tests compare what several readings tell together: nothing may be missing and nothing may
 * come twice. One test fixes the random numbers, so that the handshake can be compared byte by
 * byte.
 */
import { addDays, addMinutes } from 'date-fns';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { MiBand6, type Minute6 } from '../../../simulator/devices/mi_band6';
import { MiBand7 } from '../../../simulator/devices/mi_band7';
import { BluetoothDeviceTypeEnum } from '../bluetooth_device_type';
import { phoneNear, startDriver } from '../testing/measuring_run';

const { miBand6, miBand7 } = BluetoothDeviceTypeEnum;
const models = [
  ['Mi Band 6', MiBand6, miBand6],
  ['Mi Band 7', MiBand7, miBand7],
] as const;

let phone: TestPlatform;

beforeEach(() => void vi.useFakeTimers({ now: new Date('2024-03-05T08:00:01') }));
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const hex = (bytes: Iterable<number>) => Buffer.from([...bytes]).toString('hex');

/** New bands, and a phone that knows none. */
function unpack<Bands extends MiBand6[]>(...bands: Bands) {
  phone = phoneNear(...bands);
  for (const band of bands) band.switchOn();
  return bands;
}

/**
 * By default the phone has the band's own key, written with 0x in front. A reading moves the clock
 * by three minutes, which later times build on.
 */
async function read(band: MiBand6, { deviceCode = `0x${hex(band.key)}`, minutes = 3 } = {}) {
  const model = band instanceof MiBand7 ? miBand7 : miBand6;
  const run = startDriver(band, model, { deviceCode });
  // A failed start still lets the band go, so that it can be read again.
  run.start.catch(() => run.driver.disconnect());
  await vi.advanceTimersByTimeAsync(minutes * 60_000);
  return run;
}

/**
 * The third of the eight numbers is the steps. In a minute of sleep the first is the kind and the
 * last the depth.
 */
const walking = (minutes: number, steps = 5): Minute6[] =>
  new Array(minutes).fill([1, 40, steps, 0, 0, 0, 0, 0]);
const asleep = (minutes: number, depth = 0): Minute6[] =>
  new Array(minutes).fill([0xf0, 0, 0, 0, 0, 0, 0, depth]);

type Readings = readonly Record<string, string>[];
/**
 * A reading without this code contributes nothing, where a plain map would leave gaps.
 */
const all = (code: string, readings: Readings) => readings.flatMap((reading) => reading[code] ?? []);
const stepsIn = (readings: Readings) => all('BSC', readings).reduce((sum, steps) => sum + Number(steps), 0);

test.each(models)('a %s tells a night, a walk, heart rates and oxygen', async (_, Band) => {
  const [band] = unpack(new Band('02:00:00:00:0B:A6'));
  const settings = vi.spyOn(band.settings, 'add');
  band.measure({ sleep: 420, steps: 660, pulse: 70, oxygen: 96 });
  const { driver, readings } = await read(band);
  expect(driver).toMatchObject({ doneReading: true, status: 'disconnected' });
  // The 420 minutes of sleep divide into 255 light and 165 deep ones.
  expect(readings).toContainEqual({ LSLP: '255', DSLP: '165', ASLP: '0' });
  expect([all('BSO', readings), stepsIn(readings), new Set(all('BHR', readings))]).toEqual([
    ['96', '96'],
    660,
    new Set(['58', '59', '70']),
  ]);
  // Band 7 is sent one setting more. The calls are sorted because their order is of no concern
  // here.
  const greeting = Band === MiBand7 ? ['greeting'] : [];
  expect(settings.mock.calls.flat().sort()).toEqual(['clock', ...greeting, 'heartRate', 'wearer']);
  // A second reading ends well and has nothing to tell.
  expect(await read(band)).toMatchObject({ readings: [], driver: { doneReading: true } });
});

test('phone and band prove to each other that they know the key', async () => {
  const [band] = unpack(new MiBand6('02:00:00:00:0B:A6'));
  // A quarter of 256 is 64, so the bytes the band draws show up as 40 in the chunks below.
  vi.spyOn(Math, 'random').mockReturnValue(0.25);
  const key = Uint8Array.from({ length: 24 }, (_, index) => index + 1);
  // The phone's private key becomes the bytes 1 to 24, and its public key is the same in each run.
  vi.spyOn(crypto, 'getRandomValues').mockReturnValue(key);
  await read(band);
  // Keeps the packets of the two characteristics that carry chunks; the subscriptions are dropped
  // in the next step.
  const exchange = band.packets.filter(({ characteristic }) => /^0000001[67]/.test(characteristic ?? ''));
  // Four messages: the phone's public key, the band's challenge, the phone's proof and the
  // acceptance. The first chunk of each names the length, low byte first: 34 is 52 bytes, 43 is 67
  // and 21 is 33.
  expect(exchange.filter(({ kind }) => kind !== 'subscribe').map(({ bytes }) => hex(bytes))).toEqual([
    '030100010034000000820004020002a1e4ad02c2',
    '0300000101a44ea24152962c140ea063c69b2e5c',
    '030000010207000000cd5073a06d67b78a3bc5f5',
    '030600010319ab85fb9cf5855dc801000000',

    '0301000100430000008200100401404040404040',
    '03000001014040404040404040404060b33b0fc8',
    '030000010291c42c4589e353cf00d4f04f022a7a',
    '030000010305000000d98b34cca1a4400afd39ad',
    '030200010495df519c683b529d2707000000',

    '030100020021000000820005907355e2a1318f29',
    '0300000201d3eeb08d12b27a85e7af55ba99e434',
    '0306000202e946219e2e87c031b1',

    '0303000200030000008200100501',
  ]);
  const log = await phone.logFile.readAll();
  // Neither what the band drew nor what the phone answered, in any part.
  expect(log).not.toMatch(/64, 64, 64|144, 115, 85|161, 228, 173/);
});

// The last column is the least number of packets. A well-formed but wrong key is found out in the
// handshake, after 13 or more; a malformed one ends the reading soon after connecting.
test.each([
  ['of another band', `0x${'ab'.repeat(16)}`, 13],
  ['without its prefix', '60'.repeat(16), 2],
  ['with a letter too many', `0x${'6z'.repeat(16)}`, 2],
])('with a key %s, the person learns why nothing comes', async (_, deviceCode, packets) => {
  const [band] = unpack(new MiBand6('02:00:00:00:0B:A6'));
  const { driver, readings } = await read(band, { deviceCode });
  expect([readings, driver.doneReading, band.isConnected]).toEqual([[{ marker: 'noKey' }], true, false]);
  expect(band.packets.length).toBeGreaterThanOrEqual(packets);
});

test.each([
  ['loseLink', MiBand6],
  ['refuse', MiBand7],
  ['silence', MiBand7],
  ['damage', MiBand6],
] as const)('everything is told once, whatever packet meets this: %s', async (mishap, Band) => {
  const oxygenAt = Date.now() - 600_000;
  const start = new Date();
  // The loop goes on until the fault lies beyond the last packet of a first reading, so no number
  // of packets has to be written down here.
  let wasReached = true;
  for (let packet = 1; wasReached; packet += 1) {
    // Each round starts at the same moment, ten minutes after the oxygen value; otherwise the
    // readings before would move the clock on.
    vi.setSystemTime(start);
    const [band] = unpack(new Band('02:00:00:00:0B:A6'));
    band.note(walking(12, 50));
    band.oxygenReadings = [{ at: oxygenAt, percent: 95 }];
    band.change({ fault: { packet, mishap } });
    const first = await read(band);
    wasReached = band.packets.length >= packet;
    band.change({ fault: null });
    const second = await read(band);
    const told = [...first.readings, ...second.readings];
    // Twelve minutes of 50 steps make 600. An empty list of markers means that a disturbed link is
    // not mistaken for a wrong key.
    expect([stepsIn(told), all('BSO', told), all('marker', told)], `packet ${packet}`).toEqual([
      600,
      ['95'],
      [],
    ]);
    expect([band.isConnected, second.driver.doneReading], `packet ${packet}`).toEqual([false, true]);
  }
});

test('eight hours of sleep are one night, though the band is read in the middle of them', async () => {
  const [band] = unpack(new MiBand6('02:00:00:00:0B:A6'));
  const evening = walking(60);
  // 480 minutes, of which the 100 in the middle are deep. That leaves 200 + 180 = 380 light ones.
  const night = [...asleep(200), ...asleep(100, 60), ...asleep(180)];
  const start = new Date('2024-03-04T22:00:01');
  const told: Readings[] = [];
  // Read half an hour before the end of the night, at its end, and 30 and 60 minutes later. The
  // night is expected once, in the third reading.
  for (const minutes of [60 + 450, 60 + 480, 60 + 510, 60 + 540]) {
    vi.setSystemTime(addMinutes(start, minutes));
    band.note([...evening, ...night, ...walking(60)].slice(0, minutes));
    told.push((await read(band)).readings);
  }
  expect(told.map((readings) => readings.filter(({ LSLP }) => LSLP))).toEqual([
    [],
    [],
    [{ LSLP: '380', DSLP: '100', ASLP: '0' }],
    [],
  ]);
  // Two hours of walking at 5 steps a minute, spread over four readings.
  expect(stepsIn(told.flat())).toBe(600);
});

// The first ten minutes have one step each and the unfinished one has 100, so the sums show which
// minutes were told.
test('a minute or an oxygen value of the very moment of reading comes the next time', async () => {
  const [band] = unpack(new MiBand6('02:00:00:00:0B:A6'));
  band.note([...walking(10, 1), ...walking(1, 100)]);
  // The last minute has only begun.
  band.notedUntil += 60_000;
  const start = Date.now();
  // 5 and 15 seconds give 91 and 93 percent. The first reading starts at 10 seconds, between them,
  // and the second at 190, when the value of second 200 is still to come.
  band.oxygenReadings = [5, 15, 200].map((second) => ({
    at: start + second * 1000,
    percent: 90 + second / 5,
  }));
  vi.setSystemTime(start + 10_000);
  const first = await read(band);
  expect([stepsIn(first.readings), all('BSO', first.readings)]).toEqual([10, ['91']]);
  const second = await read(band);
  expect([stepsIn(second.readings), all('BSO', second.readings)]).toEqual([100, ['93']]);
});

// Each band has its own date of the last reading. If they shared one, the second would seem to
// have been read already.
test('of two bands each tells its own hours, and no logout makes them tell more', async () => {
  const bands = unpack(new MiBand6('02:00:00:00:0B:A6'), new MiBand6('02:00:00:00:0C:A6'));
  for (const band of bands) {
    band.note(walking(120, 1));
    expect(stepsIn((await read(band)).readings)).toBe(120);
  }
  // The dates belong to the bands and not to the session, so nothing is told again afterwards.
  await sessionManager.logOut();
  for (const band of bands) expect((await read(band)).readings).toEqual([]);
});

// The second reading comes twelve hours later. One day back from there would cover just 12 of the
// 20 hours, so the start has to be remembered from the first attempt.
test('what a first reading in vain would have brought comes with the next one', async () => {
  const [band] = unpack(new MiBand6('02:00:00:00:0B:A6'));
  band.note(walking(20 * 60, 1));
  band.change({ fault: { packet: 60, mishap: 'loseLink' } });
  expect((await read(band)).driver.doneReading).toBe(false);
  band.change({ fault: null });
  vi.setSystemTime(addMinutes(Date.now(), 12 * 60));
  expect(stepsIn((await read(band)).readings)).toBe(20 * 60);
});

// The first reading leaves behind a date three days ahead. The one at the right time has to bring
// it back, or the 120 minutes that follow would seem to be old.
test.each(models)('a %s that was read while the clock was days ahead goes on telling', async (_, Band) => {
  const [band] = unpack(new Band('02:00:00:00:0B:A6'));
  const now = Date.now();
  vi.setSystemTime(addDays(now, 3));
  band.note(walking(22));
  await read(band);
  vi.setSystemTime(now);
  await read(band);
  vi.setSystemTime(addMinutes(now, 180));
  band.note(walking(120, 1));
  expect(stepsIn((await read(band)).readings)).toBe(120);
});

test('a long history over a slow link comes whole', async () => {
  const [band] = unpack(new MiBand7('02:00:00:00:0B:A7'));
  band.note(walking(200, 1));
  // Slows the link down, yet the 200 minutes must arrive within the three that a reading gets
  // here.
  band.change({ delayMs: 300 });
  expect(stepsIn((await read(band)).readings)).toBe(200);
});

test.each([8, 600])('a band 7 that announces %d bytes for a chunk is talked to as before', async (size) => {
  const [band] = unpack(new MiBand7('02:00:00:00:0B:A7'));
  band.announcedSize = size;
  band.note(walking(11));
  expect(stepsIn((await read(band)).readings)).toBe(55);
  // 20 bytes are what the smallest MTU of 23 leaves after three bytes of header. Neither the
  // smaller nor the larger announcement changes that.
  expect(Math.max(...band.written.map(({ length }) => length))).toBe(20);
});
