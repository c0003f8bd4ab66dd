/*
 * Reaches into the application the way other software would: by a link, by an intent with
 * credentials, or with shared files. Each action ends in a call on the phone, while the desk's
 * server controller supplies the instances and people on offer. The only state kept here is the
 * chosen username, from which the person is looked up again at each drawing.
 */
import { useState } from 'react';
import { useController } from '@/core/domain/use_controller';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Buttons, Field, Section, TextInput } from '../controls';
import type { Desk } from '../desk';

/** What other applications do: links, the partner's sign-in, shared files. */
export function OpeningsSection({ desk, phone }: { desk: Desk; phone: SimulatedPhone }) {
  const { instances, people } = useController(desk.server);
  const [username, setUsername] = useState('');
  // When nobody in the list has the chosen username, the first person stands in. With an empty
  // list this is undefined, which is why the sign-in field is drawn only if there is a person.
  const person = people.find((each) => each.username === username) ?? people[0];
  // Reads the person without a check, so it may be called only from inside that field.
  const openAsPartner = () =>
    phone.sendIntent({
      action: 'QUORLLIFE_AUTHENTICATION',
      extras: {
        userId: person.username,
        userPwd: person.password,
        instanceName: desk.server.instanceOf(person).name,
        language: phone.surroundings.languages[0],
      },
    });
  return (
    <Section title="Opened from outside">
      <p className="text-slate-600">A link that selects a server instance</p>
      <Buttons>
        {instances.map(({ name, url }) => (
          <Button key={url} title={url} onClick={() => phone.openLink(url)}>
            {name}
          </Button>
        ))}
      </Buttons>
      <TextInput label="Another link" value="" onChange={(link) => phone.openLink(link)} />
      {person && (
        <Field label="The partner's sign-in">
          <span className="flex gap-1.5">
            <select
              className="w-32 rounded-lg border border-slate-300 bg-white px-2"
              value={person.username}
              onChange={({ target }) => setUsername(target.value)}
            >
              {people.map((each) => (
                <option key={each.username} value={each.username}>
                  {each.name}
                </option>
              ))}
            </select>
            <Button onClick={openAsPartner}>Open</Button>
          </span>
        </Field>
      )}
      <Field label="Shared files">
        <input
          type="file"
          multiple
          className="w-56 text-xs"
          onChange={({ target }) => {
            // The files are copied into an array before the input is emptied, so what the phone
            // gets does not depend on the input's own list.
            if (target.files?.length) phone.shareFiles([...target.files]);
            // A browser reports no change when the same file is picked twice in a row; emptying
            // the input lets it be shared again.
            target.value = '';
          }}
        />
      </Field>
    </Section>
  );
}
