import { useEffect } from 'react';
import { Button, Buttons, Section } from '../controls';
import type { DemoServer } from '../demo_server';
import { useFollow } from '../use_follow';

const refreshMs = 2000;

/** What the demo platform received, and what can go wrong there. */
export function ServerSection({ server }: { server: DemoServer }) {
  const { record, problem } = useFollow(server);
  useEffect(() => {
    const timer = setInterval(() => void server.refresh(), refreshMs);
    return () => clearInterval(timer);
  }, [server]);
  return (
    <Section title="The server platform" isOpen>
      <Buttons>
        <Button onClick={() => server.control('expire')}>Expire tokens</Button>
        <Button onClick={() => server.control('refresh', { refuse: true })}>Refuse renewals</Button>
        <Button onClick={() => server.control('faults', { delayMs: 3000 })}>Slow</Button>
        <Button onClick={() => server.control('faults', { status: 500 })}>Fail</Button>
        <Button onClick={() => server.control('faults', { drop: 'before' })}>Drop requests</Button>
        <Button onClick={() => server.control('faults', { drop: 'after' })}>Drop answers</Button>
        <Button onClick={() => server.control('faults', undefined, 'DELETE')}>Work again</Button>
        <Button onClick={() => server.control('reset')}>Reset all data</Button>
      </Buttons>
      {problem && <p className="text-red-700">{problem}</p>}
      <ol className="flex max-h-72 flex-col gap-0.5 overflow-y-auto text-xs">
        {record.toReversed().map((request, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: nothing else is unique, and the rows have no state.
          <li key={record.length - index}>
            <details>
              <summary className={`truncate ${request.refusal ? 'text-red-700' : ''}`}>
                {request.time.slice(11, 19)} {request.status ?? '–'} {request.method} {request.path}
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
