import { setTimeout as wait } from 'node:timers/promises';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { type Context, Hono } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Faults } from '../faults';
import { masked, type Received } from '../record';
import { readIncoming } from './incoming';
import { Refusal } from './refusal';
import type { Incoming, Instance } from './route';
import { routes } from './routes';

type Env = { Bindings: HttpBindings };

function findRoute(method: string, path: string) {
  const withId = path.replace(/\/\d+$/, '/:id');
  const route = routes.find((each) => each.method === method && [path, withId].includes(each.path));
  if (!route) throw new Refusal(404, 'there is no such path for this method');
  return { route, id: route.path === path ? undefined : path.slice(path.lastIndexOf('/') + 1) };
}

const send = (context: Context<Env>, answer: unknown) => {
  if (answer instanceof Response) return answer;
  return answer === undefined ? context.body(null, 200) : context.json(answer);
};

function hangUp(context: Context<Env>) {
  context.env.outgoing.destroy();
  return RESPONSE_ALREADY_SENT;
}

/** One instance of the platform: answers its requests, struck by the faults, and records each of them. */
export function instanceApp(
  name: string,
  instance: () => Instance,
  faults: Faults,
  record: (received: Received) => void,
) {
  const app = new Hono<Env>();

  app.all('*', async (context) => {
    const path = context.req.path.slice(name.length + 1);
    const { method } = context.req;
    const { tokens } = instance();
    const received: Received = {
      time: new Date().toISOString(),
      instance: name,
      method,
      path,
      user: tokens.owner(context.req.header('authorization')) ?? null,
      fields: {},
      status: null,
      refusal: null,
    };
    const fault = faults.strike(method, path);

    const work = async () => {
      const incoming: Incoming = await readIncoming(context, path);
      const sent = { ...incoming.query, ...incoming.body };
      received.fields = masked(sent);
      if (typeof sent.username === 'string') received.user ??= sent.username;
      if (fault.drop === 'before') return hangUp(context);
      if (fault.status) return context.json(fault.body ?? null, fault.status as ContentfulStatusCode);
      const { route, id } = findRoute(method, path);
      return send(context, await route.answer({ ...incoming, id }, instance()));
    };

    if (fault.delayMs) await wait(fault.delayMs);
    let response: Response;
    try {
      response = await work();
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      received.refusal = error.message;
      response = context.json(error.body, error.status as ContentfulStatusCode);
    }
    if (response !== RESPONSE_ALREADY_SENT) received.status = response.status;
    record(received);
    return fault.drop === 'after' ? hangUp(context) : response;
  });

  return app;
}
