import { expect, test } from 'vitest';
import type { Platform } from '../../src/platform/platform.ts';
import { kill, newProfile, openPhone, servePhone } from './phone_page.ts';

const kills = 5;
const stores = ['database', 'box', 'preferences', 'secrets'] as const;
const countOf = (store: string, entries: string[]) =>
  entries.filter((entry) => entry.startsWith(store)).length;

test('whatever was confirmed is there after the browser was killed', {
  retry: 0,
}, async () => {
  const server = await servePhone();
  const profile = await newProfile();
  const confirmed: string[] = [];
  try {
    for (let round = 0; round < kills; round += 1) {
      const browser = await profile.start();
      const before = confirmed.length;
      await browser.exposeFunction('confirm', (entry: string) => confirmed.push(entry));
      const contexts = await Promise.all([openPhone(browser, server.url), openPhone(browser, server.url)]);
      const lost = await contexts[0].phone.evaluate(findLost, confirmed);
      expect(lost).toEqual([]);
      // Nobody waits for the writing: it goes on until the end.
      for (const [context, { phone }] of contexts.entries()) {
        phone.evaluate(keepWriting, `${round}.${context}`).catch(() => {});
      }
      const fewest = () => Math.min(...stores.map((store) => countOf(store, confirmed.slice(before))));
      await expect.poll(fewest, { interval: 1 }).toBeGreaterThan(round);
      await kill(browser);
    }
    const browser = await profile.start();
    const { phone } = await openPhone(browser, server.url);
    expect(await phone.evaluate(findLost, confirmed)).toEqual([]);
    await browser.close();
  } finally {
    await profile.remove();
    await server.close();
  }
});

/** Confirms each entry at once when its store says that it is on the disk. */
async function keepWriting({ databases, encryptedBoxes, preferences, secureStorage }: Platform, own: string) {
  const { confirm } = globalThis as unknown as { confirm: (entry: string) => void };
  const database = await databases.open('entries.db', {
    version: 1,
    create: (session) => session.run('CREATE TABLE entries (entry TEXT PRIMARY KEY)'),
    upgrade: () => {},
  });
  const box = await encryptedBoxes.open('entries', new Uint8Array(32));
  const writers: Record<(typeof stores)[number], (entry: string) => Promise<unknown>> = {
    database: (entry) =>
      database.transaction((session) => session.run('INSERT INTO entries VALUES (?)', [entry])),
    box: (entry) => box.update<string[]>('all', (entries = []) => [...entries, entry]),
    preferences: (entry) => preferences.set(entry, true),
    secrets: (entry) => secureStorage.write(entry, entry),
  };
  await Promise.all(
    Object.entries(writers).map(async ([store, write]) => {
      for (let number = 0; ; number += 1) {
        const entry = `${store} ${own}.${number}`;
        await write(entry);
        confirm(entry);
      }
    }),
  );
}

async function findLost(
  { databases, encryptedBoxes, preferences, secureStorage }: Platform,
  entries: string[],
) {
  const database = await databases.open('entries.db', {
    version: 1,
    create: (session) => session.run('CREATE TABLE entries (entry TEXT PRIMARY KEY)'),
    upgrade: () => {},
  });
  const rows = await database.transaction((session) => session.query('SELECT entry FROM entries'));
  const box = await encryptedBoxes.open('entries', new Uint8Array(32));
  const found = new Set([...rows.map(({ entry }) => entry), ...((await box.get<string[]>('all')) ?? [])]);
  const isKept = async (entry: string) =>
    found.has(entry) || preferences.get(entry) === true || (await secureStorage.read(entry)) === entry;
  const kept = await Promise.all(entries.map(isKept));
  return entries.filter((_, index) => !kept[index]);
}
