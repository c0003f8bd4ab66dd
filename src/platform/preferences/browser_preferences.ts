import { IndexedStore } from '../storage/indexed_store';
import type { Preference, Preferences } from './preferences';

const store = new IndexedStore('preferences');

export async function browserPreferences(): Promise<Preferences> {
  const preferences = new BrowserPreferences();
  // A phone without any room can't even open its stores. Whoever signs in then can go on, if only until the end.
  await preferences.reload().catch(console.warn);
  return preferences;
}

class BrowserPreferences implements Preferences {
  private copy = new Map<string, Preference>();
  private changes = 0;

  get<T extends Preference>(key: string) {
    return this.copy.get(key) as T | undefined;
  }

  set(key: string, value: Preference) {
    this.changes += 1;
    this.copy.set(key, value);
    return store.change((entries) => entries.put(value, key));
  }

  keepOnly(keys: readonly string[]) {
    this.changes += 1;
    this.copy = new Map([...this.copy].filter(([key]) => keys.includes(key)));
    return store.keepOnly(keys);
  }

  async reload() {
    // What is set while the disk is read is newer than what the reading finds.
    let seen: number;
    let stored: Map<string, Preference>;
    do {
      seen = this.changes;
      stored = await store.readAll();
    } while (seen !== this.changes);
    this.copy = stored;
  }
}
