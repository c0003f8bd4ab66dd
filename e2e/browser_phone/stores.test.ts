import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { BrowserContext } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { newProfile, openPhone, phoneOf, servePhone } from './phone_page.ts';

let server: Awaited<ReturnType<typeof servePhone>>;
let profile: Awaited<ReturnType<typeof newProfile>>;
let browser: BrowserContext;

beforeAll(async () => {
  server = await servePhone();
  profile = await newProfile();
  browser = await profile.start();
});
afterAll(async () => {
  await browser?.close();
  await profile?.remove();
  await server?.close();
});

const open = async () => (await openPhone(browser, server.url)).phone;

test('a restart of the browser finds everything, and the secrets only encrypted on the disk', async () => {
  const phone = await open();
  await phone.evaluate(async ({ preferences, secureStorage, encryptedBoxes, logFile }) => {
    await preferences.set('language', 'readable-preference');
    await preferences.set('size', 3);
    await preferences.set('pinEnabled', true);
    await preferences.keepOnly(['language', 'size']);
    await secureStorage.writeAll({ pin: 'unreadable-secret', pattern: '123', token: 'of yesterday' });
    await secureStorage.write('pattern', null);
    await secureStorage.keepOnly(['pin']);
    const box = await encryptedBoxes.open('queue', new Uint8Array(32).fill(1));
    await box.update('ana', () => ['unreadable-task']);
    await logFile.append('one\n');
    await logFile.append('two\n');
  });
  await browser.close();

  const files = await filesBelow(profile.folder);
  const holds = (text: string) => files.some((file) => file.includes(text));
  expect([holds('readable-preference'), holds('unreadable-')]).toEqual([true, false]);

  browser = await profile.start();
  const restarted = await open();
  const found = await restarted.evaluate(async ({ preferences, secureStorage, encryptedBoxes, logFile }) => {
    const box = await encryptedBoxes.open('queue', new Uint8Array(32).fill(1));
    const otherKey = await encryptedBoxes.open('queue', new Uint8Array(32).fill(2));
    return {
      preferences: ['language', 'size', 'pinEnabled'].map((name) => preferences.get(name)),
      secrets: await Promise.all(['pin', 'pattern', 'token'].map((name) => secureStorage.read(name))),
      box: [await box.keys(), await box.get('ana')],
      otherKey: [await otherKey.keys(), await otherKey.get('ana')],
      log: await logFile.readAll(),
    };
  });
  expect(found).toEqual({
    preferences: ['readable-preference', 3, undefined],
    secrets: ['unreadable-secret', null, null],
    box: [['ana'], ['unreadable-task']],
    otherKey: [[], undefined],
    log: 'one\ntwo\n',
  });
});

test('two contexts that write at once lose nothing', async () => {
  const contexts = await Promise.all([open(), open()]);
  const results = await Promise.all(
    contexts.map((phone, context) =>
      phone.evaluate(async ({ databases, encryptedBoxes, logFile, secureStorage }, own) => {
        const box = await encryptedBoxes.open('shared_queue', new Uint8Array(32));
        const database = await databases.open('notes.db', {
          version: 1,
          create: (session) => session.run('CREATE TABLE notes (note TEXT PRIMARY KEY)'),
          upgrade: () => {},
        });
        const notes = Array.from({ length: 20 }, (_, index) => `${own}-${index}`);
        await Promise.all(
          notes.flatMap((note) => [
            box.update<string[]>('ana', (queue = []) => [...queue, note]),
            database.transaction((session) => session.run('INSERT INTO notes VALUES (?)', [note])),
            logFile.append(`note ${note}\n`),
            secureStorage.write(note, note),
          ]),
        );
        return notes;
      }, context),
    ),
  );
  const notes = results.flat().sort();

  const found = await contexts[0].evaluate(
    async ({ databases, encryptedBoxes, logFile, secureStorage }, all) => {
      const box = await encryptedBoxes.open('shared_queue', new Uint8Array(32));
      const database = await databases.open('notes.db', { version: 1, create: () => {}, upgrade: () => {} });
      const rows = await database.transaction((session) => session.query('SELECT note FROM notes'));
      return {
        box: (await box.get<string[]>('ana'))?.sort(),
        database: rows.map(({ note }) => note).sort(),
        log: (await logFile.readAll()).match(/(?<=note ).+/g)?.sort(),
        secrets: await Promise.all(all.map((note) => secureStorage.read(note))),
      };
    },
    notes,
  );
  expect(found).toEqual({ box: notes, database: notes, log: notes, secrets: notes });
});

test('what is being written when the page closes is there', async () => {
  const { page, phone } = await openPhone(browser, server.url);
  const entries = Array.from({ length: 10 }, (_, index) => `last words ${index}.`);
  for (const entry of entries) {
    await page.evaluate(async () => {
      const frame = document.createElement('iframe');
      frame.src = location.href;
      document.body.append(frame);
      await new Promise((resolve) => (frame.onload = resolve));
    });
    const closing = (await phoneOf(page.frames()[1])).evaluate(async ({ logFile, preferences }, words) => {
      await logFile.append('The last words are:');
      void preferences.set(words, true);
      void logFile.append(words);
      setTimeout(() => frameElement?.remove());
      await new Promise(() => {});
    }, entry);
    await expect(closing).rejects.toThrow('detached');
  }
  const found = await phone.evaluate(async ({ logFile, preferences }, all) => {
    await preferences.reload();
    const log = await logFile.readAll();
    return all.filter((words) => preferences.get(words) && log.includes(words));
  }, entries);
  expect(found).toEqual(entries);
});

test('what is sent out of a box leaves from one window only', async () => {
  const windows = await Promise.all([open(), open()]);
  await windows[0].evaluate(async ({ encryptedBoxes }) => {
    const box = await encryptedBoxes.open('outbox', new Uint8Array(32));
    await box.update('ana', () => ['a dose']);
  });
  const sent = await Promise.all(
    windows.map((phone) =>
      phone.evaluate(async ({ encryptedBoxes }) => {
        const box = await encryptedBoxes.open('outbox', new Uint8Array(32));
        return box.exclusively('doses', async () => {
          const waiting = (await box.get<string[]>('ana')) ?? [];
          await new Promise((resolve) => setTimeout(resolve, 200));
          await box.update('ana', () => undefined);
          return waiting;
        });
      }),
    ),
  );
  expect(sent.flat()).toEqual(['a dose']);
});

test('a context takes over preferences that another has written, and keeps its own newer ones', async () => {
  const [front, background] = [await open(), await open()];
  await background.evaluate(({ preferences }) => preferences.set('reading', 1));
  const seen = await front.evaluate(async ({ preferences }) => {
    const before = preferences.get('reading');
    const reloading = preferences.reload();
    const setting = preferences.set('own', true);
    await Promise.all([reloading, setting]);
    return [before, preferences.get('reading'), preferences.get('own')];
  });
  expect(seen).toEqual([undefined, 1, true]);
});

test('a transaction that fails leaves the database as it was', async () => {
  const phone = await open();
  const rows = await phone.evaluate(async ({ databases }) => {
    const database = await databases.open('failing.db', {
      version: 1,
      create: (session) => session.run('CREATE TABLE notes (note TEXT PRIMARY KEY)'),
      upgrade: () => {},
    });
    const insert = (...notes: string[]) =>
      database.transaction((session) => {
        for (const note of notes) session.run('INSERT INTO notes VALUES (?)', [note]);
      });
    await insert('first');
    const failure = await insert('second', 'first').catch((error: Error) => error.message);
    await database.close();
    const found = await database.transaction((session) => session.query('SELECT note FROM notes'));
    return [failure, found];
  });
  expect(rows).toEqual([expect.stringContaining('UNIQUE'), [{ note: 'first' }]]);
});

test('a database that an earlier version has stored as a whole is kept, and changes page by page', async () => {
  const phone = await open();
  const found = await phone.evaluate(async ({ databases }) => {
    const schema = { version: 1, create: () => {}, upgrade: () => {} };
    const database = await databases.open('old.db', schema);
    const insert = (count: number) =>
      database.transaction((session) => {
        session.run('CREATE TABLE IF NOT EXISTS notes (note TEXT)');
        for (let note = 0; note < count; note += 1)
          session.run('INSERT INTO notes VALUES (?)', ['-'.repeat(99)]);
      });
    await insert(1000);

    const opening = indexedDB.open('database_files');
    await new Promise((resolve) => (opening.onsuccess = resolve));
    const withEntries = async <T>(work: (entries: IDBObjectStore) => IDBRequest<T>) => {
      const transaction = opening.result.transaction('entries', 'readwrite');
      const request = work(transaction.objectStore('entries'));
      await new Promise((resolve) => (transaction.oncomplete = resolve));
      return request.result;
    };
    const pages = IDBKeyRange.bound(['old.db'], ['old.db', []]);
    const whole = await new Blob(await withEntries((entries) => entries.getAll(pages))).arrayBuffer();
    await withEntries((entries) => {
      entries.delete(pages);
      return entries.put(new Uint8Array(whole), 'old.db');
    });

    const counts: unknown[] = [];
    for (const count of [0, 1, 1]) {
      await database.close();
      if (count > 0) await insert(count);
      const [{ rows }] = await database.transaction((session) =>
        session.query('SELECT count(*) AS rows FROM notes'),
      );
      const isWhole = (await withEntries((entries) => entries.getKey('old.db'))) !== undefined;
      counts.push([rows, isWhole]);
    }
    opening.result.close();
    return counts;
  });
  expect(found).toEqual([
    [1000, true],
    [1001, false],
    [1002, false],
  ]);
});

async function filesBelow(folder: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  return Promise.all(
    entries.filter((entry) => entry.isFile()).map((entry) => readFile(join(entry.parentPath, entry.name))),
  );
}

test('the end of a long log is read without the rest', async () => {
  const phone = await open();
  const [first, all, whole] = await phone.evaluate(async ({ logFile }) => {
    await Promise.all(Array.from({ length: 2300 }, (_, index) => logFile.append(`entry ${index}\n`)));
    const parts: string[] = [];
    for await (const part of logFile.readBack()) parts.push(part);
    return [parts[0], parts.reverse().join(''), await logFile.readAll()];
  });
  expect(first.split('\n')).toHaveLength(1001);
  expect(first).toMatch(/entry 2299\n$/);
  expect(all === whole).toBe(true);
});
