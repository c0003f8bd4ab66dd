import { useSyncExternalStore } from 'react';
import { CurrentStream } from '@/utils/event_stream';

/** Long enough to be read out. Later it would be an old story to whoever comes across it. */
const keptMs = 10_000;

let count = 0;
const messages = new CurrentStream<readonly { id: number; text: string }[]>([]);
const subscribe = (onChange: () => void) => messages.listen(onChange);

/** Tells those who listen to a screen reader what has happened, whatever screen is open: others see it. */
export function announce(text: string) {
  const message = { id: ++count, text };
  messages.add([...messages.value, message]);
  setTimeout(() => messages.add(messages.value.filter((other) => other !== message)), keptMs);
}

/** Where a screen reader finds the announcements. It stands outside the screens, of which only one can be read. */
export function Announcer() {
  const shown = useSyncExternalStore(subscribe, () => messages.value);
  return (
    <div className="sr-only" role="log">
      {shown.map(({ id, text }) => (
        <p key={id}>{text}</p>
      ))}
    </div>
  );
}
