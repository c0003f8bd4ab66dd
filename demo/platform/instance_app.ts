/*
 * Builds the web application of one platform instance. Each request is put on record, may be
 * delayed, dropped or given a false status by a planned fault, and otherwise goes to the route
 * that fits its method and path. The record is a shared object that is filled in step by step:
 * `answer` adds the fields, user and refusal, and the handler adds the status at the end. The
 * signalling path stands before the catch-all, so its requests do not reach that record.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { type HttpBindings, upgradeWebSocket } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import { type Context, Hono } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { Fault } from '../faults';
import type { InstanceName } from '../people';
import { line, masked, type Received } from '../record';
import type { DemoPlatform } from '../server';
import { readIncoming } from './incoming';
import { Refusal } from './refusal';
import type { Instance } from './route';
import { routes } from './routes';

type Env = { Bindings: HttpBindings };

function findRoute(method: string, path: string) {
  // The path is tried as it stands, then with a number at its end as ":id", then with any last
  // part as ":code". "/rest/Mobile/Nutrition/Food/123" thus fits both patterns, and the first
  // fitting entry in `routes` wins.
  const fitting = [path, path.replace(/\/\d+$/, '/:id'), path.replace(/\/[^/]+$/, '/:code')];
  const route = routes.find((each) => each.method === method && fitting.includes(each.path));
  if (!route) throw new Refusal(404, 'there is no such path for this method');
  // A route that matched literally has no id; otherwise the last part of the path is handed on as
  // text.
  return { route, id: route.path === path ? undefined : path.slice(path.lastIndexOf('/') + 1) };
}

const send = (context: Context<Env>, answer: unknown) => {
  // Routes may return a finished response, plain data or nothing. Nothing becomes an empty 200,
  // whereas null is sent as JSON.
  if (answer instanceof Response) return answer;
  return answer === undefined ? context.body(null, 200) : context.json(answer);
};

function hangUp(context: Context<Env>) {
  // The connection is cut without an answer, and the returned marker tells the server adapter not
  // to write one.
  context.env.outgoing.destroy();
  return RESPONSE_ALREADY_SENT;
}

/** Does the work of a request, unless a fault or a refusal comes in between. */
async function answer(context: Context<Env>, received: Received, instance: Instance, fault: Fault) {
  try {
    const incoming = await readIncoming(context, received.path);
    const sent = { ...incoming.query, ...incoming.body };
    // The fields are recorded before any fault takes effect, so the record shows what was sent
    // even when the request is dropped.
    received.fields = masked(sent);
    // The owner of the token comes first; a username among the fields counts only when no owner
    // was found.
    if (typeof sent.username === 'string') received.user ??= sent.username;
    // The route has not run yet, so the data is unchanged. With "after", the handler below hangs
    // up once the work is done.
    if (fault.drop === 'before') return hangUp(context);
    if (fault.status) return context.json(fault.body ?? null, fault.status as ContentfulStatusCode);
    const { route, id } = findRoute(received.method, received.path);
    return send(context, await route.answer({ ...incoming, id }, instance));
  } catch (error) {
    // Only a refusal is an expected answer. Other errors go on to Hono, so that a programming
    // mistake is not recorded as a refusal.
    if (!(error instanceof Refusal)) throw error;
    received.refusal = error.message;
    return context.json(error.body, error.status as ContentfulStatusCode);
  }
}

/** One instance of the platform: records each request and answers it, as far as the faults let it. */
export function instanceApp(name: InstanceName, platform: DemoPlatform) {
  const app = new Hono<Env>();

  app.get(
    '/signaling',
    async ({ env, body }, next) => {
      const { delayMs, drop, status } = platform.faults.strike('GET', '/signaling');
      if (delayMs) await wait(delayMs);
      if (drop) env.incoming.destroy();
      // `next` leads to the upgrade below. A drop without a status still needs a valid one for the
      // response object, hence 503.
      return status || drop ? body(null, (status ?? 503) as ContentfulStatusCode) : next();
    },
    upgradeWebSocket(() => platform.instance(name).signaling.events()),
  );

  app.all('*', async (context) => {
    const instance = platform.instance(name);
    const { method } = context.req;
    // Removes a slash and the instance's name: for a name of five letters, the first six
    // characters go and the rest starts with "/rest".
    const path = context.req.path.slice(name.length + 1);
    const received: Received = {
      time: new Date().toISOString(),
      instance: name,
      method,
      path,
      user: instance.tokens.owner(context.req.header('authorization')) ?? null,
      fields: {},
      status: null,
      refusal: null,
    };
    // Recorded before the delay and the work, so a request that is still waiting or fails is
    // listed too, with a null status.
    platform.received.push(received);
    const fault = platform.faults.strike(method, path);
    if (fault.delayMs) await wait(fault.delayMs);
    const response = await answer(context, received, instance, fault);
    // After a drop before the work there is no real response, and the recorded status stays null.
    if (response === RESPONSE_ALREADY_SENT) return response;
    received.status = response.status;
    if (received.refusal !== null) platform.log(line(received));
    // By now the route has done its work and the status is recorded, yet the client sees only a
    // broken connection.
    return fault.drop === 'after' ? hangUp(context) : response;
  });

  return app;
}
