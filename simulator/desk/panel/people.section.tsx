/*
 * Lists the demo server's people, each with two ways to sign in. The wide button hands the
 * username to the desk, which carries out the whole start; the small one works on the phone itself
 * and leaves its data alone. A problem reported by the server is shown above the list and does not
 * replace it.
 */
import { useController } from '@/core/domain/use_controller';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Section } from '../controls';
import type { DemoPerson } from '../demo_server';
import type { Desk } from '../desk';

/** One click signs a demo person in: on a phone without data, or where the sign-in form is open. */
export function PeopleSection({ desk, phone }: { desk: Desk; phone: SimulatedPhone }) {
  const { server } = desk;
  const { people, problem } = useController(server);
  // Two steps in a fixed order: the link selects the person's server instance, then the form gets
  // the person's details. Filled in first, the details would go to a form that may still belong to
  // another instance.
  const fillIn = (person: DemoPerson) => {
    phone.openLink(server.instanceOf(person).url);
    phone.fillIn(person);
  };
  return (
    <Section title="Start afresh, signed in as" isOpen>
      {problem && <p className="text-slate-500">{problem}</p>}
      <ul className="flex max-h-60 flex-col gap-0.5 overflow-y-auto">
        {people.map((person) => (
          <li key={person.username} className="flex items-center gap-1.5">
            <button
              type="button"
              title={`${person.username}, ${person.password}, ${person.instance}: ${person.special}`}
              className="flex min-w-0 grow gap-2 rounded-md px-1 py-1 text-left hover:bg-sky-50"
              onClick={() => void desk.startAs(phone, person.username)}
            >
              <span className="w-27 shrink-0 truncate font-semibold">{person.name}</span>
              <span className="w-8 shrink-0 truncate">{person.profile}</span>
              <span className="truncate text-slate-500">{person.special}</span>
            </button>
            <Button
              title="Only fills in the sign-in form; the phone keeps its data"
              onClick={() => fillIn(person)}
            >
              Fill in
            </Button>
          </li>
        ))}
      </ul>
    </Section>
  );
}
