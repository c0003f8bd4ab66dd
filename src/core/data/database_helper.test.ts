import { beforeEach, expect, test } from 'vitest';
import { installPlatform, platform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { nextCreatedAt } from './created_at';
import { DatabaseHelper } from './database_helper';

beforeEach(async () => {
  await DatabaseHelper.closeDatabase();
  installPlatform(testPlatform());
});

const rows = async () =>
  (await DatabaseHelper.database).transaction((session) =>
    session.query('SELECT * FROM measurement_data ORDER BY created_at'),
  );

const insertAt = async (now: Date) =>
  (await DatabaseHelper.database).transaction((session) =>
    session.run('INSERT INTO measurement_data (created_at, measurement_json) VALUES (?, ?)', [
      nextCreatedAt(session, now),
      '{}',
    ]),
  );

test('measurements of a version 1 file are kept, and belong to user 2', async () => {
  const old = await platform.databases.open('app_database.db', {
    version: 1,
    create: (session) =>
      session.run(
        'CREATE TABLE measurement_data (created_at TEXT PRIMARY KEY, measurement_json TEXT NOT NULL)',
      ),
    upgrade: () => {},
  });
  await old.transaction((session) =>
    session.run(`INSERT INTO measurement_data VALUES ('2024-03-05T08:15:30.123456', '{"data":"120"}')`),
  );
  expect(await rows()).toEqual([
    { created_at: '2024-03-05T08:15:30.123456', measurement_json: '{"data":"120"}', user_id: 2 },
  ]);
});

test('keys rise within one millisecond, and when the clock is set back', async () => {
  const now = new Date(2024, 2, 5, 8, 15, 30, 999);
  const anHourEarlier = new Date(2024, 2, 5, 7, 15, 30);
  for (const time of [now, now, anHourEarlier]) await insertAt(time);
  await DatabaseHelper.closeDatabase();
  expect((await rows()).map((row) => row.created_at)).toEqual([
    '2024-03-05T08:15:30.999000',
    '2024-03-05T08:15:30.999001',
    '2024-03-05T08:15:30.999002',
  ]);
});
