import { expect, test } from 'vitest';
import type { DatabaseSchema } from '../database/database';
import { testPlatform } from './test_platform';

const schema: DatabaseSchema = {
  version: 1,
  create: (session) => session.run('CREATE TABLE notes (text TEXT)'),
  upgrade: () => {},
};

test('what was stored is there after a restart, for two contexts at once', async () => {
  const first = testPlatform();
  const second = first.restart();
  const databases = await Promise.all(
    [first, second].map((phone) => phone.databases.open('notes.db', schema)),
  );

  await Promise.all([
    first.preferences.set('language', 'pt'),
    first.secureStorage.write('pin', '1234'),
    ...databases.flatMap((database, context) =>
      [1, 2, 3].map((note) =>
        database.transaction((session) =>
          session.run('INSERT INTO notes VALUES (?)', [`${context}.${note}`]),
        ),
      ),
    ),
  ]);

  const restarted = first.restart({ link: 'https://server.example/one' });
  expect(restarted.preferences.get('language')).toBe('pt');
  expect(await restarted.secureStorage.read('pin')).toBe('1234');
  expect(await restarted.links.getInitialLink()).toBe('https://server.example/one');
  const notes = await restarted.databases.open('notes.db', schema);
  const rows = await notes.transaction((session) => session.query('SELECT text FROM notes ORDER BY text'));
  expect(rows.map((row) => row.text)).toEqual(['0.1', '0.2', '0.3', '1.1', '1.2', '1.3']);
});

test('without a network a request fails as on a phone', async () => {
  const phone = testPlatform();
  phone.setNetwork('none');
  const request = {
    method: 'get',
    url: 'http://localhost:1/',
    headers: {},
    timeoutMs: 1000,
    fingerprints: [],
  };
  await expect(phone.http.send(request)).rejects.toMatchObject({ failure: 'connection' });
});
