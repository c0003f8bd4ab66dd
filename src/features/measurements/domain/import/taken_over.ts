import { max, min } from 'date-fns';
import { sessionManager } from '@/core/session/session_manager';
import { platform } from '@/platform/platform';
import type { HealthStore } from '../../data/add_measurement_helper';
import { aWeekBefore } from './import_window';

/** Until when a person's readings have been taken over from a health store. What isn't sent yet waits on the phone. */
export class TakenOver {
  // Who signs in next has another one, however late an import ends.
  private readonly person = sessionManager.credentials.entity;

  /** The background service may have read the stores. */
  reload() {
    return platform.preferences.reload();
  }

  async set(store: HealthStore, until: Date) {
    await platform.preferences.set(this.keyOf(store), until.getTime());
  }

  /**
   * From when on a store is read. The server tells only when it last received something from any of them: what this one
   * was told shortly before, or while it could not be read, would never be offered. `stores` are all that are in use.
   */
  async unreadSince(
    store: HealthStore,
    stores: readonly HealthStore[],
    { lastUpload, now }: { lastUpload: Date; now: Date },
  ): Promise<Date> {
    for (const each of stores) if (!this.get(each)) await this.set(each, lastUpload);
    return max([aWeekBefore(now), min([lastUpload, this.get(store) ?? lastUpload])]);
  }

  private get(store: HealthStore) {
    return platform.preferences.get<number>(this.keyOf(store));
  }

  private keyOf(store: HealthStore) {
    return `${store}TakenOverUntil${this.person}`;
  }
}
