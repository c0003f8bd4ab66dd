/**
 * One store of the browser's IndexedDB, in a database of its own. Every call is one transaction, ordered as
 * called, also among several contexts.
 */
export class IndexedStore {
  private connection: Promise<IDBDatabase> | null = null;

  constructor(
    private readonly name: string,
    private readonly options: { durability?: IDBTransactionDurability; numbersEntries?: boolean } = {},
  ) {}

  async read<T>(request: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
    const transaction = (await this.open()).transaction('entries', 'readonly');
    const reading = request(transaction.objectStore('entries'));
    await completion(transaction);
    return reading.result;
  }

  /** The change is on the disk when the promise resolves; when it is rejected, nothing has changed. */
  change(work: (store: IDBObjectStore) => void): Promise<void> {
    return this.transact((store) => {
      work(store);
      commit(store);
    });
  }

  /** As `change`, for what depends on what is there. */
  changeFound<T>(
    request: (store: IDBObjectStore) => IDBRequest<T>,
    work: (store: IDBObjectStore, found: T) => void,
  ): Promise<void> {
    return this.transact((store) => {
      const reading = request(store);
      reading.onsuccess = () => {
        work(store, reading.result);
        commit(store);
      };
    });
  }

  /** Everything goes but what stands under these keys. A full disk has room for it. */
  keepOnly(kept: readonly string[]): Promise<void> {
    return this.changeFound(
      (store) => store.getAllKeys(),
      (store, keys) => {
        for (const key of keys) if (!kept.includes(String(key))) store.delete(key);
      },
    );
  }

  private async transact(work: (store: IDBObjectStore) => void) {
    const { durability = 'strict' } = this.options;
    const transaction = (await this.open()).transaction('entries', 'readwrite', { durability });
    const completed = completion(transaction);
    try {
      work(transaction.objectStore('entries'));
    } catch (error) {
      transaction.abort();
      await completed.catch(() => {});
      throw error;
    }
    await completed;
  }

  async readAll<T>(): Promise<Map<string, T>> {
    let values: T[] = [];
    const keys = await this.read((store) => {
      const reading = store.getAll();
      reading.onsuccess = () => {
        values = reading.result;
      };
      return store.getAllKeys();
    });
    return new Map(keys.map((key, index) => [String(key), values[index]]));
  }

  private open(): Promise<IDBDatabase> {
    this.connection ??= new Promise<IDBDatabase>((resolve, reject) => {
      const opening = indexedDB.open(this.name, 1);
      opening.onupgradeneeded = () =>
        opening.result.createObjectStore('entries', { autoIncrement: this.options.numbersEntries });
      opening.onerror = () => reject(opening.error);
      opening.onsuccess = () => resolve(opening.result);
    }).then(
      (database) => {
        // The browser closes a connection when the person clears the site's data.
        database.onclose = () => this.forgetConnection();
        database.onversionchange = () => {
          database.close();
          this.forgetConnection();
        };
        return database;
      },
      (error) => {
        this.forgetConnection();
        throw error;
      },
    );
    return this.connection;
  }

  private forgetConnection() {
    this.connection = null;
  }
}

/** Otherwise the browser takes the change back when the page is closed before it has heard that all is written. */
const commit = ({ transaction }: IDBObjectStore) => transaction.commit();

const completion = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error ?? new Error('The change was taken back'));
  });
