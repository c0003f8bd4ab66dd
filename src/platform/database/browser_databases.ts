import { IndexedStore } from '../storage/indexed_store';
import { type DatabaseFiles, SqlDatabases, type StoredFile } from './sql_databases';

const store = new IndexedStore('database_files');

const files: DatabaseFiles = {
  exclusively: (fileName, work) => navigator.locks.request(`database_${fileName}`, work),
  async read(fileName, knownRevision) {
    const revision =
      (await store.read<number | undefined>((entries) => entries.get(revisionOf(fileName)))) ?? 0;
    if (revision === knownRevision) return null;
    const bytes = await store.read<Uint8Array | undefined>((entries) => entries.get(fileName));
    return { revision, bytes: bytes ?? null };
  },
  write: (fileName: string, { revision, bytes }: StoredFile) =>
    store.change((entries) => {
      entries.put(bytes, fileName);
      entries.put(revision, revisionOf(fileName));
    }),
};

// A small record of its own, so that an unchanged file needn't be read again.
const revisionOf = (fileName: string) => `${fileName}#revision`;

export const browserDatabases = new SqlDatabases(files);
