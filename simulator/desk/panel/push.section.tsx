/*
 * Crosses two things: which message is sent, and in which state it finds the application. Each row
 * stands for a message and has a button for each arrival; a click hands the arrival function to
 * the row's owner, which calls it with the phone and the message. Ready messages are made at the
 * click, while the typed one is parsed then and may fail.
 */
import { useState } from 'react';
import type { PushMessage } from '@/platform/push/push_messaging';
import { readyPushes } from '../../phone/ready_pushes';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Section } from '../controls';

/** How a push message can reach the application. */
const arrivals: Record<string, (phone: SimulatedPhone, push: PushMessage) => void> = {
  'In front': (phone, push) => {
    // The application is put in its place first, here and in the next arrival; sent earlier, the
    // message would meet it in whatever state it was.
    phone.open();
    phone.sendPush(push);
  },
  'In the background': (phone, push) => {
    phone.pressHome();
    phone.sendPush(push);
  },
  'Starts it': (phone, push) => phone.launchWithPush(push),
};

/**
 * The inner quotes are escaped once for TypeScript and once for JSON. Parsing gives an object
 * whose message is itself a text of JSON: {"message":"Good morning"}.
 */
const ownStart = '{ "message": "{\\"message\\":\\"Good morning\\"}" }';

/** One click sends a ready message in one of the ways in which it can arrive. */
export function PushSection({ phone }: { phone: SimulatedPhone }) {
  // Kept as raw text, so that it may be invalid while somebody is typing.
  const [own, setOwn] = useState(ownStart);
  const [fault, setFault] = useState('');
  const sendOwn = (arrive: (typeof arrivals)[string]) => {
    try {
      // Text that is not JSON throws before the arrival runs, so the phone is left as it was and
      // the error is shown. Only the syntax is tested, not the fields.
      arrive(phone, { data: JSON.parse(own) });
      setFault('');
    } catch (error) {
      setFault(String(error));
    }
  };
  return (
    <Section title="Push messages" isOpen>
      {Object.entries(readyPushes).map(([name, push]) => (
        <Arrivals key={name} name={name} onSend={(arrive) => arrive(phone, push())} />
      ))}
      <textarea
        aria-label="Data of a message of your own"
        className="rounded-lg border border-slate-300 p-2 font-mono text-xs"
        rows={2}
        value={own}
        onChange={({ target }) => setOwn(target.value)}
      />
      <Arrivals name="The message above" onSend={sendOwn} />
      {fault && <p className="text-red-700">{fault}</p>}
    </Section>
  );
}

function Arrivals({ name, onSend }: { name: string; onSend(arrive: (typeof arrivals)[string]): void }) {
  return (
    <fieldset className="flex items-center gap-1.5" aria-label={name}>
      <span className="grow">{name}</span>
      {Object.entries(arrivals).map(([label, arrive]) => (
        <Button key={label} onClick={() => onSend(arrive)}>
          {label}
        </Button>
      ))}
    </fieldset>
  );
}
