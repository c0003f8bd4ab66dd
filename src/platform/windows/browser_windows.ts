import { EventStream } from '@/utils/event_stream';
import type { Windows } from './windows';

export function browserWindows(): Windows {
  const session = eventsAmongWindows('session');
  const outcomes = eventsAmongWindows('outcomes');
  return {
    sessionChanges: session.events,
    tellSessionChange: session.tell,
    outcomes: outcomes.events,
    tellOutcome: outcomes.tell,
    withSession: (work) => navigator.locks.request('session', work),
  };
}

function eventsAmongWindows(name: string) {
  const channel = new BroadcastChannel(name);
  const events = new EventStream<void>();
  channel.addEventListener('message', () => events.add());
  return { events, tell: () => channel.postMessage(null) };
}
