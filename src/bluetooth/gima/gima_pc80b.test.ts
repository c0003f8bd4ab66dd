import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { EcgWaveModel } from '@/models/ecg_wave.model';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { GimaPC80B } from '../../../simulator/devices/gima_pc80b';
import { phoneNear, registered } from '../testing/measuring_run';
import { GimaPacket, PacketTimeSync } from './gima_packet';
import { ecgRecordings, GimaPC80BModel } from './gima_pc80b.model';
import { GimaSerialInputHandler } from './gima_serial_input_handler';

let recorder: GimaPC80B;
let phone: TestPlatform;
let waves: EcgWaveModel[];
let files: File[];
ecgRecordings.waves.listen((wave) => waves.push(wave));
ecgRecordings.files.listen((file) => files.push(file));

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2024-03-10T14:05:09') });
  waves = [];
  files = [];
  recorder = new GimaPC80B('02:00:00:00:80:0B');
  phone = phoneNear(recorder);
});
afterEach(() => void vi.useRealTimers());

const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

function start() {
  const { remoteId, name, rssi } = recorder;
  const driver = new GimaPC80BModel(rssi, { remoteId, name }, registered(remoteId, 'GIMA_PC80B_BLE'));
  void driver.startMeasuring();
  return driver;
}

const hex = (bytes: Iterable<number>) => Buffer.from([...bytes]).toString('hex');
const bytes = (text: string) => Buffer.from(text, 'hex');

test('a trace arrives whole and in time', async () => {
  recorder.measure({ pulse: 60, seconds: 20 });
  const driver = start();
  await seconds(19);
  expect(waves).toEqual([]);
  await seconds(5);
  expect(waves).toHaveLength(1);
  const [{ lead, points }] = waves;
  expect([lead, points.length, points[0].x, points[450].x]).toEqual(['I', 3000, 0, 3]);
  const heights = points.map(({ y }) => y);
  expect(Math.max(...heights)).toBeCloseTo(1.1, 1);
  // One heartbeat a second: the same moment of each looks the same.
  expect(heights[45]).toBeCloseTo(heights[45 + 150 * 15], 2);
  expect(driver).toMatchObject({ doneReading: true, status: 'disconnected' });
  const sent = recorder.written.length;
  await seconds(10);
  expect(recorder.written).toHaveLength(sent);
});

/** Between the heartbeats of a trace, in seconds. */
function intervalsOf({ points }: EcgWaveModel) {
  const beats = points.filter(
    ({ y }, index) => y > 0.8 && y > points[index - 1].y && y >= points[index + 1].y,
  );
  return beats.slice(1).map(({ x }, index) => x - beats[index].x);
}

// The numbers of the packets begin again after 42.7 seconds.
test.each([5, 42.5])('a packet damaged after %d seconds leaves a gap, and moves no heartbeat', async (at) => {
  recorder.measure({ pulse: 60, seconds: 50 });
  start();
  await seconds(at);
  recorder.change({ fault: { packet: recorder.packets.length + 2, mishap: 'damage' } });
  await seconds(55 - at);
  const [{ points }] = waves;
  expect(points.at(-1)!.x).toBe(7499 / 150);
  const gaps = points.flatMap(({ x }, index) => (index > 0 && x - points[index - 1].x > 0.01 ? [index] : []));
  expect(points.flatMap(({ isAfterGap }, index) => (isAfterGap ? [index] : []))).toEqual(gaps);
  expect(gaps).toHaveLength(1);
  // One of them may have been lost.
  for (const interval of intervalsOf(waves[0]))
    expect(Math.abs(interval - Math.round(interval))).toBeLessThan(0.01);
});

test('what was recorded without a finger is known', async () => {
  recorder.measure({ pulse: 60, seconds: 10, lifted: 3 });
  start();
  await seconds(15);
  const withoutFinger = waves[0].points.filter(({ isLeadOff }) => isLeadOff);
  expect([withoutFinger.length, withoutFinger[0].x, waves[0].points.length]).toEqual([450, 3, 1500]);
});

test('a trace whose end is not heard is handed on with what has come', async () => {
  recorder.measure({ seconds: 30 });
  const interrupted = start();
  await seconds(26);
  recorder.change({ fault: { packet: recorder.packets.length + 1, mishap: 'loseLink' } });
  await seconds(1);
  expect([waves.length, interrupted.doneReading, interrupted.status]).toEqual([1, false, 'disconnected']);
  expect(waves[0].points.length / 150).toBeGreaterThan(25);

  // The recorder can be read again at once. This time it falls silent.
  recorder.measure({ seconds: 10 });
  const again = start();
  await seconds(8);
  recorder.change({ fault: { packet: recorder.packets.length + 1, mishap: 'silence' } });
  await seconds(4);
  expect([waves.length, again.doneReading]).toEqual([1, false]);
  await seconds(30);
  expect([waves.length, again.doneReading, recorder.isConnected]).toEqual([2, true, false]);
});

test('a stored recording is acknowledged block by block', async () => {
  recorder.storedBlocks = [new Array(200).fill(1), new Array(200).fill(0xa5), [3, 4]];
  const whole = recorder.storedBlocks.flat();
  recorder.measure();
  const driver = start();
  await seconds(10);
  expect(files.map(({ name }) => name)).toEqual(['ecg.scp']);
  expect([...new Uint8Array(await files[0].arrayBuffer())]).toEqual(whole);
  expect(driver.doneReading).toBe(true);
  const acknowledged = recorder.written.filter(([, type]) => type === 0xaa).map((frame) => frame[3]);
  expect(acknowledged).toEqual([0, 1, 2, 3]);
});

test('a block that is sent again is stored once', async () => {
  recorder.storedBlocks = [[1, 2], [3, 4], [5]];
  const write = recorder.write.bind(recorder);
  let acknowledgements = 0;
  vi.spyOn(recorder, 'write').mockImplementation(async (at, bytes, withResponse) => {
    if (bytes[1] === 0xaa) acknowledgements += 1;
    // The second one never reaches the recorder.
    if (bytes[1] !== 0xaa || acknowledgements !== 2) await write(at, bytes, withResponse);
  });
  recorder.measure();
  start();
  await seconds(10);
  expect([...new Uint8Array(await files[0].arrayBuffer())]).toEqual([1, 2, 3, 4, 5]);
  expect(acknowledgements).toBe(5);
});

test('a recording whose end the recorder tells twice is handed on once', async () => {
  recorder.storedBlocks = [[1, 2]];
  const write = recorder.write.bind(recorder);
  let acknowledgements = 0;
  vi.spyOn(recorder, 'write').mockImplementation((at, bytes, withResponse) => {
    if (bytes[1] === 0xaa) acknowledgements += 1;
    // The first answer to the end is lost, and the phone goes on waiting for it.
    return acknowledgements === 2 && bytes[1] === 0xaa
      ? new Promise(() => {})
      : write(at, bytes, withResponse);
  });
  recorder.measure();
  start();
  await seconds(30);
  expect(files).toHaveLength(1);
});

test('the recorder gets the time and the answers that it waits for', async () => {
  recorder.measure({ seconds: 30 });
  const driver = start();
  await seconds(3);
  expect(recorder.written.slice(0, 4).map(hex)).toEqual([
    'a511030000008e',
    // Sunday is the first day of its week.
    expect.stringMatching(/^a53308..050e0a03e80701..$/),
    'a5550100a2',
    'a5ff01003e',
  ]);
  expect(await phone.logFile.readAll()).toContain('[GIMA_PC80B_BLE] 10/3/2024 14:5:9');
  // The person leaves.
  await driver.disconnect();
  await seconds(60);
  expect([recorder.isConnected, waves]).toEqual([false, []]);
});

test('frames are found whatever comes between them', () => {
  const frames: string[] = [];
  const input = new GimaSerialInputHandler((frame) => frames.push(hex(frame)));
  input.buildFrames(bytes('0012a5ff01'));
  input.buildFrames(bytes('003e'));
  // A wrong checksum, then a frame without a payload.
  input.buildFrames(bytes('a5ff01003f'));
  input.buildFrames(GimaSerialInputHandler.stuffRequest(0x11, []));
  expect(frames).toEqual(['a5ff0100', 'a51100']);
});

test('packets are written as the recorder reads them', () => {
  expect(hex(PacketTimeSync.fromDate(new Date('2024-03-10T14:05:09')).payload)).toBe('09050e0a03e80701');
  expect(hex(new GimaPacket(0x66).toFrame())).toBe('a566010098');
});
