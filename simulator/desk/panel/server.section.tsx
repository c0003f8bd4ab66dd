/*
 * Watches and disturbs the demo server. While the section is on the screen a timer asks the server
 * to refresh every two seconds, and the controller's record, problem and faults are drawn from
 * what it then holds. The buttons send commands to the server and keep no state here, so whether a
 * fault looks pressed depends on the server's own list.
 */
import { useEffect } from 'react';
import { useController } from '@/core/domain/use_controller';
import { Button, Buttons, Section } from '../controls';
import type { DemoServer, ServerFault } from '../demo_server';

const refreshMs = 2000;

/**
 * Each value is both what is sent and what the active faults are compared with. The comparison is
 * between JSON texts, so an active fault must have the same fields in the same order to light its
 * button.
 */
const faults: Record<string, ServerFault> = {
  Slow: { delayMs: 3000 },
  Fail: { status: 500 },
  'Drop requests': { drop: 'before' },
  'Drop answers': { drop: 'after' },
};

/** What the demo platform received, and what can go wrong there. */
export function ServerSection({ server }: { server: DemoServer }) {
  // The record is drawn newest first, yet its keys count from the oldest: three requests have the
  // keys 3, 2, 1, and a fourth gets 4. As long as the record grows at its end, a row keeps its key
  // and stays unfolded while new ones come in above it.
  const { record, problem } = useController(server);
  useEffect(() => {
    // The promise is not waited for; the timer goes on whether or not an answer has come.
    const timer = setInterval(() => void server.refresh(), refreshMs);
    // Without this, each server handed in and each return of the section would leave another timer
    // running.
    return () => clearInterval(timer);
  }, [server]);
  return (
    <Section title="The server platform" isOpen>
      <Buttons>
        <Button onClick={() => server.control('expire')}>Expire tokens</Button>
        <Button isOn={server.refusesRenewals} onClick={() => server.refuseRenewals(!server.refusesRenewals)}>
          Refuse renewals
        </Button>
        <Button onClick={() => server.reset()}>Reset all data</Button>
      </Buttons>
      <Buttons>
        {Object.entries(faults).map(([name, fault]) => (
          <Button
            key={name}
            isOn={server.faults.some((active) => JSON.stringify(active) === JSON.stringify(fault))}
            onClick={() => server.control('faults', fault)}
          >
            {name}
          </Button>
        ))}
        <Button
          isDisabled={!server.faults.length}
          onClick={() => server.control('faults', undefined, 'DELETE')}
        >
          Work again
        </Button>
      </Buttons>
      {problem && <p className="text-red-700">{problem}</p>}
      <ol className="flex max-h-72 flex-col gap-0.5 overflow-y-auto text-xs">
        {record.toReversed().map((request, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: nothing else is unique, and the rows have no state.
          <li key={record.length - index}>
            <details>
              <summary className={`truncate ${request.refusal ? 'text-red-700' : ''}`}>
                {new Date(request.time).toLocaleTimeString()} {request.status ?? '–'} {request.method}{' '}
                {request.path}
              </summary>
              {request.refusal && <p className="text-red-700">{request.refusal}</p>}
              <pre className="whitespace-pre-wrap text-slate-600">
                {request.user ?? 'nobody'} {JSON.stringify(request.fields, null, 1)}
              </pre>
            </details>
          </li>
        ))}
      </ol>
    </Section>
  );
}
