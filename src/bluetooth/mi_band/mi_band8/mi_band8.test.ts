import { createDecipheriv, createHmac, hkdfSync } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { MiBand8 } from '../../../../simulator/devices/mi_band8';
import type { Minute, Night } from '../../../../simulator/devices/mi_band8_notes';
import { BluetoothDeviceTypeEnum } from '../../bluetooth_device_type';
import { DeviceStatus, type GenericDeviceModel } from '../../generic_device.model';
import { phoneNear, startDriver } from '../../testing/measuring_run';
import { clockCommand } from './mi_band8_system';

const key = '808182838485868788898a8b8c8d8e8f';
let band: MiBand8;
let phone: TestPlatform;

function putOn(address = '02:00:00:00:0B:A8') {
  band = new MiBand8(address);
  band.switchOn();
  return band;
}

const goTo = (time: string) => vi.setSystemTime(new Date(`2026-03-07T${time}`));

beforeEach(() => {
  // Hundreds of runs would fill the console.
  vi.spyOn(console, 'info').mockReturnValue();
  vi.useFakeTimers();
  goTo('08:05:30.123');
  phone = phoneNear(putOn());
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A silent band is given up before the limit. */
async function read({ of = band, deviceCode = `0x${key}`, keeps = true } = {}) {
  const { driver, records, start } = startDriver(of, BluetoothDeviceTypeEnum.miBand8, { deviceCode, keeps });
  start.catch(() => driver.disconnect());
  const isOver = () => driver.status === DeviceStatus.disconnected && !of.isConnected;
  for (let second = 0; second < 150 && !isOver(); second += 1) {
    await vi.advanceTimersByTimeAsync(1000);
  }
  return { driver, readings: records, told: records.map(briefly) };
}

async function letGo(driver: GenericDeviceModel) {
  await driver.disconnect();
  await vi.advanceTimersByTimeAsync(1000);
}

/** "08:05 BHR 71" */
const briefly = ({ date, dataType, data, sleepDataList }: MeasurementDataModel) =>
  [date.slice(11, 16), ...dataType, ...data, ...(sleepDataList ?? []).map(({ stage }) => stage)]
    .filter(Boolean)
    .join(' ');

const stepsIn = (readings: readonly MeasurementDataModel[]) =>
  readings.reduce((sum, { dataType, data }) => sum + (dataType[0] === 'BSC' ? Number(data[0]) : 0), 0);

const walking = (minutes: number): Minute[] => new Array(minutes).fill({ steps: 10, pulse: 0, oxygen: 0 });
const night = (from: string, to: string): Night => ({
  bedTime: new Date(from),
  wakeUp: new Date(to),
  stages: [],
});

test('what the band has noted is told once, and the band knows the time', async () => {
  goTo('06:30:30');
  band.measure({ sleep: 420, steps: 4200, pulse: 71, oxygen: 97 });
  const { driver, readings, told } = await read();
  expect([driver.doneReading, band.isConnected, stepsIn(readings)]).toEqual([true, false, 4200]);
  expect(told.filter((text) => text.includes('SLP'))).toHaveLength(1);
  expect(told.slice(-2)).toEqual(['06:30 BHR 71', '06:30 BSO 97']);
  // Four of the 420 minutes were spent awake.
  const [sleep] = readings.filter(({ hasSleepData }) => hasSleepData);
  expect(sleep).toMatchObject({ date: '2026-03-07T05:30:30.000', mac: '020000000BA8', totalSleepTime: 416 });
  expect(band.clock).toEqual([2026, 3, 7, 6, 30, 30, expect.any(Number)]);

  await sessionManager.logOut();
  expect((await read()).told).toEqual(['noData']);
});

test('both sides speak as the standards say, and keep the keys to themselves', async () => {
  await read();
  const hex = band.packets.map(({ bytes }) => Buffer.from(bytes).toString('hex'));
  const find = (pattern: RegExp) =>
    (hex.map((packet) => pattern.exec(packet)).find(Boolean) ?? [])
      .slice(1)
      .map((found) => Buffer.from(found, 'hex'));
  const [phoneNonce] = find(/^000002020801101a1a15f201120a10(.{32})$/);
  const [bandNonce, bandProof] = find(/^000002020801101a1a37fa01340a10(.{32})1220(.{64})$/);
  const [phoneProof] = find(/^000002020801101b1a..8202..0a20(.{64})121b/);
  const [clock] = find(/^000002010000(.{60,})$/);
  const salt = Buffer.concat([phoneNonce, bandNonce]);
  const derived = Buffer.from(hkdfSync('sha256', Buffer.from(key, 'hex'), salt, 'miwear-auth', 64));
  const hmac = (from: number, ...parts: Buffer[]) =>
    createHmac('sha256', derived.subarray(from, from + 16))
      .update(Buffer.concat(parts))
      .digest();
  expect([bandProof, phoneProof]).toEqual([hmac(0, bandNonce, phoneNonce), hmac(16, phoneNonce, bandNonce)]);

  const nonce = Buffer.concat([derived.subarray(36, 40), Buffer.alloc(8)]);
  const decipher = createDecipheriv('aes-128-ccm', derived.subarray(16, 32), nonce, { authTagLength: 4 });
  decipher.setAuthTag(clock.subarray(-4));
  const sent = decipher.update(clock.subarray(0, -4)).toString('hex');
  expect(sent).toMatch(/^0802100322..22..0a0708ea0f10031807120908081005181e20df011a.*2000$/);

  const log = await phone.logFile.readAll();
  for (const secret of [Buffer.from(key, 'hex'), phoneNonce, bandNonce, derived.subarray(0, 16)]) {
    expect(log).not.toContain([...secret.subarray(0, 8)].join(', '));
  }
});

test.each([
  [-120, 8],
  [300, -20],
  [-345, 23],
  [0, 0],
])('the band learns how far local time is from UTC: %i minutes', (offset, dstOffset) => {
  const now = new Date();
  vi.spyOn(now, 'getTimezoneOffset').mockReturnValue(offset);
  const timezone = { zoneOffset: 0, dstOffset, name: expect.any(String) };
  expect(clockCommand(now)).toMatchObject({ system: { clock: { timezone } } });
});

const mishaps = ['loseLink', 'refuse', 'silence', 'damage'] as const;

test.each(mishaps)(
  'every step and every night is told once, even if a packet meets this: %s',
  async (mishap) => {
    let isStruck = true;
    for (let packet = 1; isStruck; packet += 1) {
      goTo('08:05:30');
      phoneNear(putOn());
      band.note({ minutes: walking(20), nights: [night('2026-03-06T23:00', '2026-03-07T07:00')] });
      band.change({ fault: { packet, mishap } });
      const first = await read();
      isStruck = band.packets.length >= packet;
      await letGo(first.driver);
      band.change({ fault: null });
      const next = await read();
      const what = `packet ${packet}`;
      expect(
        [first, next].filter(({ readings }) => stepsIn(readings) === 200),
        what,
      ).toHaveLength(1);
      expect(
        [...first.told, ...next.told].filter((text) => text === '07:00 SLP SLEEPING'),
        what,
      ).toHaveLength(1);
    }
  },
);

test("what never reached the phone's disk is told again", async () => {
  band.note({ minutes: walking(16) });
  const { driver, readings } = await read({ keeps: false });
  expect(stepsIn(readings)).toBe(160);
  await letGo(driver);
  expect(stepsIn((await read()).readings)).toBe(160);
});

test('minutes that pass while the band is being read come the next time, even after midnight', async () => {
  goTo('23:40:30');
  band.note({ minutes: walking(100) });
  band.change({ delayMs: 2000 });
  expect(stepsIn((await read()).readings)).toBe(1000);
  vi.setSystemTime(new Date('2026-03-08T00:20:10'));
  band.note({ minutes: walking(140) });
  expect(stepsIn((await read()).readings)).toBe(400);
});

test('a night that still lasts is told whole when it is over', async () => {
  goTo('05:30');
  band.note({ nights: [night('2026-03-06T23:10', '2026-03-07T05:30')] });
  expect((await read()).told).toEqual(['noData']);
  goTo('08:00');
  band.note({ nights: [night('2026-03-06T23:10', '2026-03-07T07:30')] });
  expect((await read()).told).toEqual(['07:30 SLP SLEEPING']);
  expect((await read()).told).toEqual(['noData']);
});

test.each([
  ['the evening before', '2026-03-06T22:40'],
  ['the same day', '2026-03-07T00:05'],
])('of a night that goes on after it was told, only the rest comes: it began %s', async (_, bedTime) => {
  const minutesAsleep = async () => (await read()).readings.map(({ totalSleepTime }) => totalSleepTime);
  goTo('00:40');
  band.note({ nights: [night(bedTime, '2026-03-07T00:30')] });
  const [first] = await minutesAsleep();
  goTo('08:00');
  // Somebody has slept in the morning, too: another file.
  band.note({
    nights: [night(bedTime, '2026-03-07T07:00'), night('2026-03-07T07:10', '2026-03-07T07:50')],
  });
  expect(await minutesAsleep()).toEqual([390, 40]);
  expect(first).toBe((new Date('2026-03-07T00:30').getTime() - new Date(bedTime).getTime()) / 60_000);
  expect((await read()).told).toEqual(['noData']);
});

test('a band that was read while the clock was days ahead goes on telling', async () => {
  vi.setSystemTime(new Date('2026-03-10T08:00'));
  band.note({ nights: [night('2026-03-09T23:00', '2026-03-10T07:00')] });
  await read();
  goTo('08:00');
  await read();
  vi.setSystemTime(new Date('2026-03-08T09:00'));
  band.note({ minutes: walking(16), nights: [night('2026-03-07T23:00', '2026-03-08T07:00')] });
  expect((await read()).told).toEqual(['07:00 SLP SLEEPING', '08:51 BSC 160']);
});

test('after days without the phone each night comes once, whatever their order', async () => {
  await read();
  const nights = [12, 11, 10].map((day) => night(`2026-03-${day}T01:00`, `2026-03-${day}T07:00`));
  vi.setSystemTime(new Date('2026-03-12T09:00'));
  band.note({ nights });
  expect((await read()).readings.map(({ date }) => date.slice(8, 10))).toEqual(['10', '11', '12']);
  expect((await read()).told).toEqual(['noData']);
});

test('what the wearer had measured is not replaced by a mean of the same minute', async () => {
  band.note({
    minutes: [{ steps: 0, pulse: 90, oxygen: 91 }],
    samples: [{ time: new Date('2026-03-07T08:04:20'), pulse: 70 }],
  });
  expect((await read()).told.sort()).toEqual(['08:04 BHR 70', '08:04 BSO 91']);
});

test('each of two bands tells its own notes', async () => {
  const mine = band;
  const other = putOn('02:00:00:00:1B:A8');
  phoneNear(mine, other);
  for (const each of [mine, other]) {
    each.note({ minutes: walking(30) });
    expect(stepsIn((await read({ of: each })).readings)).toBe(300);
  }
});

test.each([
  ['missing', '', ['noData']],
  ['without "0x"', key, ['noData']],
  ['another one', `0x${key.replace('8', '1')}`, ['noKey']],
])('with a key that is %s, the person learns that nothing comes', async (_, deviceCode, told) => {
  band.measure();
  const { driver, ...found } = await read({ deviceCode });
  expect([found.told, driver.doneReading, band.isConnected]).toEqual([told, true, false]);
});

test('a band that does not encrypt is read too', async () => {
  band.encrypts = false;
  band.note({ minutes: walking(5) });
  expect((await read()).told).toEqual(['08:02 BSC 50']);
});
