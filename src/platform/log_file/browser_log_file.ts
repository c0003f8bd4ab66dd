import { IndexedStore } from '../storage/indexed_store';
import type { LogFile } from './log_file';

const store = new IndexedStore('log', { numbersEntries: true, durability: 'relaxed' });

export const browserLogFile: LogFile = {
  append: (entry) => store.change((entries) => entries.add(entry)),
  async readAll() {
    return (await store.read<string[]>((entries) => entries.getAll())).join('');
  },
};
