import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Section } from '../controls';

/** What the application has told its operator, and what it opened outside itself. */
export function ReportsSection({ phone }: { phone: SimulatedPhone }) {
  const { events, openedUrls } = phone;
  return (
    <Section title="Usage events and opened addresses">
      {!events.length && !openedUrls.length && <p className="text-slate-500">Nothing yet.</p>}
      <ul className="flex max-h-60 flex-col-reverse gap-1 overflow-y-auto text-xs">
        {events.map(({ time, name, parameters }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows at its end.
          <li key={index}>
            <time className="text-slate-500">{time.toLocaleTimeString()}</time> <b>{name}</b>{' '}
            {Object.entries(parameters)
              .map(([key, value]) => `${key}: ${value}`)
              .join(', ')}
          </li>
        ))}
      </ul>
      {openedUrls.map((url) => (
        <a key={url} href={url} target="_blank" rel="noreferrer" className="truncate text-sky-700 underline">
          {url}
        </a>
      ))}
    </Section>
  );
}
