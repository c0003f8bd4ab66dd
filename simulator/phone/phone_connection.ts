/*
 * Serves the calls that one application context sends over its port and sends events back the same
 * way. Calls may overlap, so each answer carries the number of its call rather than relying on
 * order.
 */
import type { FromApplication, FromPhone, PhoneContext, PhoneEvents, PhoneServices } from './protocol';
import type { Radio } from './radio';

/** The phone's end of the channel to one context of the application. */
export class PhoneConnection {
  constructor(
    readonly context: PhoneContext,
    private readonly port: MessagePort,
    readonly radio: Radio,
    services: PhoneServices,
  ) {
    port.onmessage = async ({ data: { call, name, values } }: MessageEvent<FromApplication>) => {
      try {
        // Called without `this`, so a service must not depend on it. An unknown name or a value
        // that cannot be posted also ends in the catch and is answered as an error.
        const serve = services[name] as (...values: unknown[]) => unknown;
        this.send({ answerTo: call, value: await serve(...values) });
      } catch (error) {
        this.send({ answerTo: call, error: error instanceof Error ? error.message : String(error) });
      }
    };
  }

  send(message: FromPhone) {
    this.port.postMessage(message);
  }

  tell<Name extends keyof PhoneEvents>(event: Name, value: PhoneEvents[Name]) {
    this.send({ event, value } as FromPhone);
  }

  end() {
    this.radio.dropEverything();
    this.port.close();
  }
}
