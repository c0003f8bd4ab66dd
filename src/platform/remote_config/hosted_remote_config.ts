import { IndexedStore } from '../storage/indexed_store';
import type { RemoteConfig } from './remote_config';

interface Fetched {
  values: Record<string, string>;
  time: number;
}

const store = new IndexedStore('remote_config');

export async function hostedRemoteConfig(): Promise<RemoteConfig> {
  let active = await store
    .read<Fetched | undefined>((entries) => entries.get('active'))
    .catch((error) => void console.warn(error));
  return {
    async fetchAndActivate({ timeoutMs, minimumIntervalMs }) {
      const age = Date.now() - (active?.time ?? 0);
      // A clock that was set back makes the age negative.
      if (active && age >= 0 && age < minimumIntervalMs) return;
      const fetched = { values: await fetchValues(timeoutMs), time: Date.now() };
      active = fetched;
      await store.change((entries) => entries.put(fetched, 'active'));
    },
    get: (key) => active?.values[key],
  };
}

async function fetchValues(timeoutMs: number): Promise<Record<string, string>> {
  const answer = await fetch('/remote-config.json', { signal: AbortSignal.timeout(timeoutMs) });
  if (!answer.ok) throw new Error(`The host answered ${answer.status} for the remote configuration`);
  const values = Object.entries(await answer.json());
  return Object.fromEntries(
    values.filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );
}
