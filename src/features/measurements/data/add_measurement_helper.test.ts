import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { DatabaseHelper } from '@/core/data/database_helper';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { AddMeasurementHelper } from './add_measurement_helper';
import { MeasurementsRepository } from './measurements.repository';

const [anna, henk] = [1001, 1006];
const monitor = '020000000080';

const demo = await demoPlatform();
beforeEach(async () => {
  await DatabaseHelper.closeDatabase();
  await signedInPhoneAt(demo, 'anna');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const minute = (number: number) => `2026-03-05T08:${String(number).padStart(2, '0')}:30.123`;

const reading = (number: number, changes: Partial<MeasurementDataModel> = {}) =>
  new MeasurementDataModel({
    date: minute(number),
    data: [String(110 + number), '80'],
    dataType: ['SYS', 'DIAS'],
    mac: monitor,
    ...changes,
  });

async function buffer(readings: MeasurementDataModel[], patientId = anna) {
  await AddMeasurementHelper.insertMeasurements(readings, patientId);
  return readings;
}

const waiting = async (patientId = anna) =>
  (await AddMeasurementHelper.getDataBaseMeasurements(patientId)).map(({ data }) => data[0]);

/** Answers what the server does not hold. */
async function send(readings: MeasurementDataModel[]) {
  const people = { patient: 'anna', sender: 'anna' };
  const repository = getIt(MeasurementsRepository);
  return (await AddMeasurementHelper.processBatchMeasurements(readings, anna, people, repository)).unsent;
}

const values = (readings: readonly MeasurementDataModel[]) => readings.map(({ data }) => data[0]);

const heldByServer = () =>
  demo.data.measurements.filter(({ mac, date }) => mac === monitor && date.startsWith('2026-03-05T08'));

const batches = () =>
  demo.received.filter(({ method }) => method === 'POST').map(({ fields }) => (fields.data as []).length);

test('a refused batch stays and is sent again, while the others go through', async () => {
  const readings = await buffer(Array.from({ length: 45 }, (_, index) => reading(index)));
  demo.faults.add({ path: '*/Mhr/Measurements', times: 1, status: 500 });
  expect(values(await send(readings))).toEqual(values(readings.slice(0, 20)));
  expect(await waiting()).toEqual(values(readings.slice(0, 20)));

  expect(await send(readings)).toEqual([]);
  expect(await waiting()).toEqual([]);
  expect(heldByServer()).toHaveLength(45);
});

test('what the server has taken without an answer arriving is held once after the next send', async () => {
  const readings = await buffer(Array.from({ length: 21 }, (_, index) => reading(index)));
  demo.faults.add({ path: '*/Mhr/Measurements', drop: 'after' });
  expect(await send(readings)).toHaveLength(21);
  expect(heldByServer()).toHaveLength(20);
  expect(await waiting()).toHaveLength(21);

  demo.faults.clear();
  expect(await send(readings)).toEqual([]);
  expect(await waiting()).toEqual([]);
  expect(heldByServer()).toHaveLength(21);
});

test.each([
  ['lists all as known', { alreadyRegistered: [0, 1, 2], otherError: [] }, []],
  ['lists one as known and one as failed', { alreadyRegistered: [0], otherError: [2] }, ['112']],
  ['does not say what has failed', { alreadyRegistered: [0] }, ['111', '112']],
  ['does not say what is known', { otherError: [0] }, ['110', '111', '112']],
  ['is no list of positions', { alreadyRegistered: [0.5], otherError: [] }, ['110', '111', '112']],
  ['is a text', 'The service is being maintained', ['110', '111', '112']],
])('of a batch whose refusal %s, exactly what the server holds leaves', async (_, body, left) => {
  const readings = await buffer([reading(0), reading(1), reading(2)]);
  demo.faults.add({ path: '*/Mhr/Measurements', status: 409, body });
  expect(values(await send(readings))).toEqual(left);
  expect(await waiting()).toEqual(left);
});

test('what was stored anew while it was being sent leaves too, though a later batch fails', async () => {
  const readings = await buffer(Array.from({ length: 21 }, (_, index) => reading(index)));
  demo.faults.add({ path: '*/Mhr/Measurements', times: 1, delayMs: 200 });
  const sending = send(readings);
  // The first batch is on its way.
  await vi.waitFor(() => expect(demo.faults.list()).toEqual([]));
  demo.faults.add({ path: '*/Mhr/Measurements', times: 1, drop: 'before' });
  await AddMeasurementHelper.storeSelectedMeasurements(readings, anna);
  expect(values(await sending)).toEqual(['130']);
  expect(await waiting()).toEqual(['130']);
});

test('nothing is sent under the name of somebody who has signed out', async () => {
  const readings = await buffer([reading(0)]);
  await sessionManager.logOut();
  demo.received.length = 0;
  expect(await send(readings)).toHaveLength(1);
  expect(batches()).toEqual([]);
  expect(await waiting()).toEqual(['110']);
});

test('a patient with the same number at another server is somebody else', async () => {
  await buffer([reading(0)]);
  await ConfigHolder.updateApiUrl('https://elsewhere.example', { withVerification: false });
  await buffer([reading(1)]);
  expect(await waiting()).toEqual(['111']);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 4 * 24 * 60 * 60_000 });
  await AddMeasurementHelper.deleteOldMeasurements(anna);
  expect(await waiting()).toEqual([]);
  await ConfigHolder.updateApiUrl(demo.url);
  expect(await waiting()).toEqual(['110']);
});

test('notes on the listed readings survive a restart, and other readings are left alone', async () => {
  const [first, second] = await buffer([reading(0), reading(1)]);
  await buffer([reading(2)], henk);
  // Stored by the background service, after the list was read.
  await buffer([reading(3)]);
  const noted = [first.copyWith({ comment: 'after a walk' }), second.copyWith({ shouldSend: false })];
  await AddMeasurementHelper.storeSelectedMeasurements(noted, anna);
  await DatabaseHelper.closeDatabase();

  const stored = await AddMeasurementHelper.getDataBaseMeasurements(anna);
  expect(stored.map(({ data, comment, shouldSend }) => [data[0], comment, shouldSend])).toEqual([
    ['113', null, true],
    ['110', 'after a walk', true],
    ['111', null, false],
  ]);
  expect(await waiting(henk)).toEqual(['112']);

  await AddMeasurementHelper.deleteMeasurements(noted, anna);
  expect(await waiting()).toEqual(['113']);
});

test('a reading that a device delivered again replaces the earlier one for good', async () => {
  const corrected = reading(0, { data: ['119', '80'] });
  const elsewhere = reading(0, { mac: '020000000030' });
  await buffer([reading(0), corrected, elsewhere]);
  expect(await waiting()).toEqual(['119', '110']);
  await AddMeasurementHelper.deleteMeasurements([corrected], anna);
  expect(await waiting()).toEqual(['110']);
});

test('typed values of one moment stand side by side', async () => {
  const typed = { manual: true, mac: 'Manual Glucose', dataType: ['BGV'] };
  await buffer([reading(0, { ...typed, data: ['98'] }), reading(0, { ...typed, data: ['102'] })]);
  expect(await waiting()).toEqual(['98', '102']);
});

test('a row that cannot be read does not hide the others', async () => {
  await buffer([reading(0)]);
  await (await DatabaseHelper.database).transaction((session) =>
    session.run("INSERT INTO measurement_data VALUES ('2026-03-05T09:00:00.000000', '{', ?)", [anna]),
  );
  await buffer([reading(1)]);
  expect(await waiting()).toEqual(['110', '111']);
});

test('after a visit only what is older than three days by the local clock leaves', async () => {
  vi.stubEnv('TZ', 'America/New_York');
  vi.useFakeTimers({ toFake: ['Date'] });
  const now = new Date(2026, 2, 5, 12);
  const storeAt = async (time: Date, number: number) => {
    vi.setSystemTime(time);
    await buffer([reading(number)]);
  };
  await storeAt(new Date(2026, 2, 2, 11, 59), 0);
  await storeAt(new Date(2026, 2, 2, 12, 1), 1);
  vi.setSystemTime(now);
  expect(await waiting()).toEqual(['110', '111']);
  await AddMeasurementHelper.deleteOldMeasurements(henk);
  expect(await waiting()).toEqual(['110', '111']);
  await AddMeasurementHelper.deleteOldMeasurements(anna);
  expect(await waiting()).toEqual(['111']);
});
