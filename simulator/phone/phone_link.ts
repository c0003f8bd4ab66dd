/*
 * Turns the message port to the phone into promises and streams. `call` posts a numbered request
 * and parks its promise in `waiting`; `receive` later settles it by that number, so answers may
 * come in any order. Messages without a number are either new surroundings, which replace the
 * current value, or events, which go to the stream of their name.
 */
import { BufferedStream, CurrentStream, EventStream } from '@/utils/event_stream';
import type { FromApplication, FromPhone, Launch, PhoneEvents, PhoneServices, Welcome } from './protocol';
import type { Surroundings } from './surroundings';

type Answer<Name extends keyof PhoneServices> = Awaited<ReturnType<PhoneServices[Name]>>;

/** They wait until the application has started so far that it listens. */
const patientEvents: readonly (keyof PhoneEvents)[] = ['push', 'openedPush', 'notificationTap'];

/** The application's end of the channel to its phone. */
export class PhoneLink {
  readonly surroundings: CurrentStream<Surroundings>;
  readonly launch: Launch;
  private readonly events: Partial<Record<keyof PhoneEvents, EventStream<never>>> = {};
  private readonly waiting = new Map<
    number,
    { resolve: (value: unknown) => void; reject: (error: Error) => void }
  >();
  private calls = 0;

  constructor(
    private readonly port: MessagePort,
    welcome: Pick<Welcome, 'surroundings' | 'launch'>,
  ) {
    this.surroundings = new CurrentStream(welcome.surroundings);
    this.launch = welcome.launch;
    port.onmessage = ({ data }: MessageEvent<FromPhone>) => this.receive(data);
  }

  call<Name extends keyof PhoneServices>(name: Name, ...values: Parameters<PhoneServices[Name]>) {
    this.calls += 1;
    const call = this.calls;
    return new Promise<Answer<Name>>((resolve, reject) => {
      this.waiting.set(call, { resolve: resolve as (value: unknown) => void, reject });
      this.port.postMessage({ call, name, values } satisfies FromApplication);
    });
  }

  on<Name extends keyof PhoneEvents>(name: Name): EventStream<PhoneEvents[Name]> {
    // Made on first use, by a listener or by an arriving event, and then shared. A push that
    // arrives before anything listens thus creates its own buffer and is not lost.
    this.events[name] ??= patientEvents.includes(name)
      ? new BufferedStream<never>()
      : new EventStream<never>();
    return this.events[name] as unknown as EventStream<PhoneEvents[Name]>;
  }

  /** One of the surroundings as a stream of its own. */
  follow<T>(read: (surroundings: Surroundings) => T): CurrentStream<T> {
    // Starts from the value of this moment, so a reader has one before the first change comes.
    const part = new CurrentStream(read(this.surroundings.value));
    this.surroundings.listen((surroundings) => part.add(read(surroundings)));
    return part;
  }

  private receive(message: FromPhone) {
    if ('surroundings' in message) this.surroundings.add(message.surroundings);
    else if ('event' in message) (this.on(message.event) as EventStream<unknown>).add(message.value);
    else {
      const answer = this.waiting.get(message.answerTo);
      // Each number is answered once; dropping the entry keeps the map to calls still under way.
      this.waiting.delete(message.answerTo);
      if ('error' in message) answer?.reject(new Error(message.error));
      else answer?.resolve(message.value);
    }
  }
}
