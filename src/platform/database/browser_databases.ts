import { IndexedStore } from '../storage/indexed_store';
import { type DatabaseFiles, SqlDatabases } from './sql_databases';

const store = new IndexedStore('database_files');

/** SQLite changes its file page by page. Each is an entry of its own, so that a change writes little. */
const pageSize = 4096;

const files: DatabaseFiles = {
  exclusively: (fileName, work) => navigator.locks.request(`database_${fileName}`, work),
  async read(fileName, knownRevision) {
    const revision =
      (await store.read<number | undefined>((entries) => entries.get(revisionOf(fileName)))) ?? 0;
    if (revision === knownRevision) return null;
    const whole = await store.read<Uint8Array | undefined>((entries) => entries.get(fileName));
    if (whole) return { revision, bytes: whole };
    const pages = await store.read<Uint8Array[]>((entries) => entries.getAll(pagesOf(fileName)));
    return { revision, bytes: pages.length > 0 ? joined(pages) : null };
  },
  write: (fileName, { revision, bytes }, earlier) =>
    store.changeFound(
      // Earlier versions of the application have stored the file as a whole.
      (entries) => entries.getKey(fileName),
      (entries, whole) => {
        const isWhole = whole !== undefined;
        if (isWhole) entries.delete(fileName);
        for (const start of changedPages(isWhole ? null : earlier, bytes)) {
          entries.put(bytes.slice(start, start + pageSize), [fileName, start]);
        }
        entries.delete(pagesOf(fileName, bytes.length));
        entries.put(revision, revisionOf(fileName));
      },
    ),
};

// A small record of its own, so that an unchanged file needn't be read again.
const revisionOf = (fileName: string) => `${fileName}#revision`;

/** The keys of the pages, which begin with this byte or a later one. */
const pagesOf = (fileName: string, start = 0) =>
  IDBKeyRange.bound([fileName, start], [fileName, Number.POSITIVE_INFINITY]);

/** Where they begin. */
function changedPages(earlier: Uint8Array | null, bytes: Uint8Array): number[] {
  const starts = Array.from({ length: Math.ceil(bytes.length / pageSize) }, (_, page) => page * pageSize);
  const pageOf = (file: Uint8Array, start: number) => file.subarray(start, start + pageSize) as BufferSource;
  return starts.filter(
    (start) => !earlier || indexedDB.cmp(pageOf(earlier, start), pageOf(bytes, start)) !== 0,
  );
}

function joined(pages: readonly Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(pages.reduce((length, page) => length + page.length, 0));
  let start = 0;
  for (const page of pages) {
    bytes.set(page, start);
    start += page.length;
  }
  return bytes;
}

export const browserDatabases = new SqlDatabases(files);
