import { max, min } from 'date-fns';
import { DeviceMemory } from '@/bluetooth/device_memory';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { sessionManager } from '@/core/session/session_manager';
import type { HealthStore } from '../../data/add_measurement_helper';
import { aWeekBefore, includingLate } from './import_window';

interface Moments {
  /** When the server last received something from any store. */
  lastUpload: Date;
  now: Date;
}

/**
 * Until when a person's readings have been taken over from a health store. What isn't sent yet waits on the phone. Like what
 * devices have told, it outlives a logout.
 */
export class TakenOver {
  // Who signs in next has another one, however late an import ends.
  private readonly person = sessionManager.credentials.entity;
  private readonly memory = new DeviceMemory(`API ${ConfigHolder.apiUrl}`);

  /** The background service may have read the stores. */
  reload() {
    return this.memory.reload();
  }

  async set(store: HealthStore, until: Date) {
    await this.memory.set({ [this.keyOf(store)]: until.getTime() });
  }

  /**
   * From when on a store is read: `sums` for what is added up. By the server alone, what this one was told shortly before
   * the last upload, or while it could not be read, would never be offered. `stores` are all that are in use.
   */
  async unreadSince(store: HealthStore, stores: readonly HealthStore[], { lastUpload, now }: Moments) {
    const first = `healthStoresFirstRead${this.person}`;
    if (!this.memory.get(first)) await this.memory.set({ [first]: lastUpload.getTime() });
    for (const each of stores) if (!this.get(each)) await this.set(each, lastUpload);
    const sums = max([aWeekBefore(now), min([lastUpload, this.get(store) ?? lastUpload])]);
    // What was sent from another phone before is not known here.
    const earliest = this.memory.get(first) ?? lastUpload;
    return { sums, readings: min([sums, max([includingLate(sums, now), earliest])]) };
  }

  private get(store: HealthStore) {
    return this.memory.get(this.keyOf(store));
  }

  private keyOf(store: HealthStore) {
    return `${store}TakenOverUntil${this.person}`;
  }
}
