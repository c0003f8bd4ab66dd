import { IndexedStore } from '../storage/indexed_store';
import type { LogFile } from './log_file';

const store = new IndexedStore('log', { numbersEntries: true, durability: 'relaxed' });

/** A report seldom needs more. */
const partSize = 1000;

let waiting: string[] = [];
let writing: Promise<void> | null = null;

/** What is logged at one go, such as each of a thousand readings, is one transaction. */
async function write() {
  await null;
  const entries = waiting;
  waiting = [];
  writing = null;
  await store.change((all) => {
    for (const entry of entries) all.add(entry);
  });
}

export const browserLogFile: LogFile = {
  append(entry) {
    waiting.push(entry);
    writing ??= write();
    return writing;
  },
  async readAll() {
    await writing;
    return (await store.read<string[]>((entries) => entries.getAll())).join('');
  },
  async *readBack() {
    await writing;
    const last = await store.read((entries) => entries.openKeyCursor(null, 'prev'));
    for (let end = Number(last?.key ?? 0); end > 0; end -= partSize) {
      const part = IDBKeyRange.bound(end - partSize, end, true);
      yield (await store.read<string[]>((entries) => entries.getAll(part))).join('');
    }
  },
};
