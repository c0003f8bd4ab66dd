import { decryptText, encryptText, type Sealed } from '../storage/encryption';
import { IndexedStore } from '../storage/indexed_store';
import type { EncryptedBox, EncryptedBoxes } from './encrypted_boxes';

export const browserEncryptedBoxes: EncryptedBoxes = {
  async open(name, bytes) {
    if (bytes.length !== 32) throw new Error('The key of an encrypted box has 32 bytes');
    const key = await crypto.subtle.importKey('raw', new Uint8Array(bytes), 'AES-GCM', false, [
      'encrypt',
      'decrypt',
    ]);
    return new BrowserEncryptedBox(name, key);
  },
};

/** One connection for each box, however often it is opened. */
const stores = new Map<string, IndexedStore>();

function storeOf(name: string) {
  const store = stores.get(name) ?? new IndexedStore(`box_${name}`);
  stores.set(name, store);
  return store;
}

class BrowserEncryptedBox implements EncryptedBox {
  private readonly store: IndexedStore;

  constructor(
    private readonly name: string,
    private readonly key: CryptoKey,
  ) {
    this.store = storeOf(name);
  }

  async get<T>(name: string): Promise<T | undefined> {
    return this.open(name, await this.store.read<Sealed | undefined>((entries) => entries.get(name)));
  }

  async keys() {
    const entries = [...(await this.store.readAll<Sealed>())];
    const values = await Promise.all(entries.map(([name, sealed]) => this.open(name, sealed)));
    return entries.map(([name]) => name).filter((_, index) => values[index] !== undefined);
  }

  async update<T>(name: string, change: (value: T | undefined) => T | undefined) {
    await navigator.locks.request(`box_${this.name}`, async () => {
      const value = change(await this.get<T>(name));
      if (value === undefined) return this.store.change((entries) => entries.delete(name));
      const sealed = await encryptText(this.key, JSON.stringify(value), name);
      return this.store.change((entries) => entries.put(sealed, name));
    });
  }

  exclusively<T>(subject: string, work: () => Promise<T>): Promise<T> {
    return navigator.locks.request(`box_${this.name}_work_${subject}`, work);
  }

  private async open(name: string, sealed: Sealed | undefined) {
    if (!sealed) return undefined;
    try {
      return JSON.parse(await decryptText(this.key, sealed, name));
    } catch (error) {
      if (error instanceof DOMException && error.name === 'OperationError') return undefined;
      throw error;
    }
  }
}
