import { EventStream } from '@/utils/event_stream';
import type { DatabaseFiles, StoredFile } from '../database/sql_databases';
import type { EncryptedBoxes } from '../encrypted_boxes/encrypted_boxes';
import type { LogFile } from '../log_file/log_file';
import type { Preference, Preferences } from '../preferences/preferences';
import type { SecureStorage } from '../secure_storage/secure_storage';
import type { Windows } from '../windows/windows';
import { TestGoogleFit } from './test_google_fit';
import { TestHealthConnect } from './test_health_connect';
import { TestWatch } from './test_watch';

/** What a phone keeps when the application ends. */
export class MemoryDisk {
  readonly preferences = new Map<string, Preference>();
  readonly secrets = new Map<string, string>();
  readonly files = new Map<string, StoredFile>();
  readonly boxes = new Map<string, { key: string; json: string }>();
  readonly remoteConfig = new Map<string, string>();
  readonly googleFit = new TestGoogleFit();
  readonly healthConnect = new TestHealthConnect();
  readonly watch = new TestWatch();
  /** The application can be open several times: each window hears the others here. */
  readonly windows = new Set<Pick<Windows, 'sessionChanges' | 'outcomes'>>();
  log = '';
}

export function memoryPreferences(disk: MemoryDisk): Preferences {
  let copy = new Map(disk.preferences);
  return {
    get: <T extends Preference>(key: string) => copy.get(key) as T | undefined,
    async set(key, value) {
      copy.set(key, value);
      disk.preferences.set(key, value);
    },
    async keepOnly(keys) {
      for (const values of [copy, disk.preferences]) {
        for (const key of values.keys()) if (!keys.includes(key)) values.delete(key);
      }
    },
    async reload() {
      copy = new Map(disk.preferences);
    },
  };
}

export function memorySecrets({ secrets }: MemoryDisk): SecureStorage {
  const write = (key: string, value: string | null) => {
    if (value === null) secrets.delete(key);
    else secrets.set(key, value);
  };
  return {
    read: async (key) => secrets.get(key) ?? null,
    write: async (key, value) => write(key, value),
    async writeAll(values) {
      for (const [key, value] of Object.entries(values)) write(key, value);
    },
    async keepOnly(keys) {
      for (const key of secrets.keys()) if (!keys.includes(key)) secrets.delete(key);
    },
  };
}

export function memoryWindows(disk: MemoryDisk): Windows {
  const events = { sessionChanges: new EventStream<void>(), outcomes: new EventStream<void>() };
  disk.windows.add(events);
  const tell = (name: keyof typeof events) => () => {
    for (const other of disk.windows) if (other !== events) other[name].add();
  };
  return {
    ...events,
    tellSessionChange: tell('sessionChanges'),
    tellOutcome: tell('outcomes'),
    withSession: (work) => inTurn(disk.secrets)('session', work),
  };
}

export function memoryLogFile(disk: MemoryDisk): LogFile {
  return {
    async append(entry) {
      disk.log += entry;
    },
    readAll: async () => disk.log,
    async *readBack() {
      yield disk.log;
    },
  };
}

/** Values pass through JSON, as they do on a phone, but stay readable in a debugger. */
export function memoryBoxes({ boxes }: MemoryDisk): EncryptedBoxes {
  return {
    async open(name, boxKey) {
      if (boxKey.length !== 32) throw new Error('The key of an encrypted box has 32 bytes');
      const ownKey = boxKey.join();
      const place = (key: string) => `${name}/${key}`;
      const get = (key: string) => {
        const stored = boxes.get(place(key));
        return stored?.key === ownKey ? JSON.parse(stored.json) : undefined;
      };
      return {
        get: async (key) => get(key),
        keys: async () =>
          [...boxes.keys()]
            .filter((path) => path.startsWith(place('')) && boxes.get(path)?.key === ownKey)
            .map((path) => path.slice(place('').length)),
        async update(key, change) {
          const value = change(get(key));
          if (value === undefined) boxes.delete(place(key));
          else boxes.set(place(key), { key: ownKey, json: JSON.stringify(value) });
        },
        exclusively: (subject, work) => inTurn(boxes)(place(subject), work),
      };
    },
  };
}

/** The phone can run out of room for its databases. */
export function memoryDatabaseFiles({ files }: MemoryDisk, phone: { isDiskFull: boolean }): DatabaseFiles {
  return {
    exclusively: inTurn(files),
    async read(fileName, knownRevision) {
      const file = files.get(fileName) ?? { revision: 0, bytes: null };
      return file.revision === knownRevision ? null : file;
    },
    async write(fileName, file) {
      if (phone.isDiskFull) throw new Error('The disk is full');
      files.set(fileName, file);
    },
  };
}

const queues = new WeakMap<object, Promise<unknown>>();

/** All work on the same disk waits for its turn, also that of other contexts. */
const inTurn =
  (disk: object) =>
  <T>(_fileName: string, work: () => Promise<T>): Promise<T> => {
    const result = (queues.get(disk) ?? Promise.resolve()).then(work);
    queues.set(
      disk,
      result.catch(() => {}),
    );
    return result;
  };
