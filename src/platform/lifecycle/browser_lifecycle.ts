import { CurrentStream } from '@/utils/event_stream';
import type { Lifecycle, LifecycleState } from './lifecycle';

export function browserLifecycle(): Lifecycle {
  const state = new CurrentStream<LifecycleState>(document.hidden ? 'paused' : 'resumed');
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) state.add('hidden');
    state.add(document.hidden ? 'paused' : 'resumed');
  });
  addEventListener('pagehide', () => state.add('detached'));
  // The browser can bring a page back that was left.
  addEventListener('pageshow', (event) => event.persisted && state.add('resumed'));
  return { state };
}
