import { EventStream } from '@/utils/event_stream';
import type { Windows } from './windows';

export function browserWindows(): Windows {
  const channel = new BroadcastChannel('session');
  const sessionChanges = new EventStream<void>();
  channel.addEventListener('message', () => sessionChanges.add());
  return {
    sessionChanges,
    tellSessionChange: () => channel.postMessage(null),
    withSession: (work) => navigator.locks.request('session', work),
  };
}
