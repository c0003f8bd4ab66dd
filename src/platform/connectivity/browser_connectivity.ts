import { CurrentStream } from '@/utils/event_stream';
import type { Connectivity, NetworkKind } from './connectivity';

const kinds: Record<string, NetworkKind> = {
  cellular: 'mobile',
  ethernet: 'ethernet',
  bluetooth: 'bluetooth',
  none: 'none',
};

/** Only phones tell the kind of their network. Where it isn't told, a network counts as Wi-Fi. */
function currentKind(connection?: { type?: string }): NetworkKind {
  if (!navigator.onLine) return 'none';
  return kinds[connection?.type ?? ''] ?? 'wifi';
}

export function browserConnectivity(): Connectivity {
  const { connection } = navigator as { connection?: EventTarget & { type?: string } };
  const kind = new CurrentStream(currentKind(connection));
  const update = () => kind.add(currentKind(connection));
  addEventListener('online', update);
  addEventListener('offline', update);
  connection?.addEventListener('change', update);
  return { kind };
}
