import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Section } from '../controls';
import type { Desk } from '../desk';
import { useFollow } from '../use_follow';

/** A click signs a demo person in, as the phone's password store does. */
export function PeopleSection({ desk, phone }: { desk: Desk; phone: SimulatedPhone }) {
  const { people, problem } = useFollow(desk.server);
  return (
    <Section title="Sign in as" isOpen>
      {problem && <p className="text-slate-500">{problem}</p>}
      <ul className="flex max-h-52 flex-col overflow-y-auto">
        {people.map(({ name, username, password, profile, special, instance }) => (
          <li key={username}>
            <button
              type="button"
              title={`${username}, ${password}, ${instance}: ${special}`}
              className="flex w-full gap-2 rounded-md px-1 py-0.5 text-left hover:bg-sky-50"
              onClick={() => phone.fillIn({ username, password })}
            >
              <span className="w-28 shrink-0 truncate font-semibold">{name}</span>
              <span className="w-9 shrink-0 truncate">{profile}</span>
              <span className="truncate text-slate-500">{special}</span>
            </button>
          </li>
        ))}
      </ul>
    </Section>
  );
}
