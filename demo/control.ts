/*
 * Lets a test steer the demo platform and look into it over HTTP. Bodies are checked by shapes
 * before they reach the platform, and one that does not fit is answered with 400 and its reason.
 * Calls that only change something answer 204 without a body. The platform has two sets of data;
 * messages, pushes and whereabouts are looked up in both.
 */
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import type { PushMessage } from './data/platform_data';
import type { Fault } from './faults';
import { people } from './people';
import { bool, integer, list, Misfit, object, oneOf, optional, type Shape, text } from './platform/shapes';
import type { DemoPlatform } from './server';

const anything: Shape<unknown> = (value) => value;

const fault = object<Fault>({
  delayMs: optional(integer),
  status: optional(integer),
  body: anything,
  drop: optional(oneOf('before', 'after')),
  path: optional(text),
  method: optional(text),
  times: optional(integer),
});

/**
 * A number in quotes is refused, since Number.isFinite does not convert.
 */
const degrees: Shape<number> = (value) => {
  if (!Number.isFinite(value)) throw new Misfit('is not a number');
  return value as number;
};
const whereabouts = object({ username: text, latitude: degrees, longitude: degrees });

/**
 * Tied to both ends: phone.localhost with a port matches, localhost.example does not.
 */
const loopback = /^https?:\/\/(([\w-]+\.)*localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/**
 * Takes the pushes for these tokens out of the list and returns them: with token a, the list a1,
 * b1, a2 becomes b1, and a1 and a2 are returned.
 */
function takeFor(tokens: string[], pushes: PushMessage[]) {
  const taken = pushes.filter(({ token }) => tokens.includes(token));
  const left = pushes.filter((each) => !taken.includes(each));
  // Changes the array in place, because the platform's data goes on using this same one.
  pushes.splice(0, pushes.length, ...left);
  return taken;
}

/** What a test does by calls on the platform, for the simulator's panel over HTTP. */
export function controlApp(platform: DemoPlatform) {
  const app = new Hono();
  app.use(cors({ origin: (origin) => (loopback.test(origin) ? origin : null) }));
  app.onError((error, context) => {
    // A body that is no JSON throws a SyntaxError and is the caller's mistake as well; other
    // errors are passed on.
    if (error instanceof Misfit || error instanceof SyntaxError) return context.text(error.message, 400);
    throw error;
  });

  app.get('/people', (context) =>
    context.json(
      people.map(({ name, username, password, profile, special, instance }) => ({
        name,
        username,
        password,
        profile,
        special,
        instance,
      })),
    ),
  );
  app.get('/record', ({ json }) => json({ received: platform.received, frames: platform.frames }));
  app.get('/messages', ({ json }) => json([...platform.data.messages, ...platform.secondData.messages]));
  // Each one is handed over once, to whoever plays the phone with this token.
  app.post('/pushes', async (context) => {
    const { tokens } = object({ tokens: list(text) })(await context.req.json());
    return context.json(
      [platform.data, platform.secondData].flatMap(({ pushes }) => takeFor(tokens, pushes)),
    );
  });
  app.get('/faults', ({ json }) => json(platform.faults.list()));
  app.post('/faults', async (context) => {
    platform.faults.add(fault(await context.req.json()));
    return context.body(null, 204);
  });
  app.delete('/faults', (context) => {
    platform.faults.clear();
    return context.body(null, 204);
  });
  app.post('/whereabouts', async (context) => {
    const { username, latitude, longitude } = whereabouts(await context.req.json());
    // Moves the person in each set that has the account; an unknown name changes nothing and is
    // answered with 204 all the same.
    for (const { accounts, whereabouts } of [platform.data, platform.secondData]) {
      if (accounts.some((each) => each.username === username))
        whereabouts.move(username, latitude, longitude);
    }
    return context.body(null, 204);
  });
  app.post('/expire', (context) => {
    platform.expireTokens();
    return context.body(null, 204);
  });
  app.post('/refresh', async (context) => {
    platform.refuseRefresh(object({ refuse: bool })(await context.req.json()).refuse);
    return context.body(null, 204);
  });
  app.post('/disconnect', async (context) => {
    const { username, code } = object({ username: text, code: optional(integer) })(await context.req.json());
    platform.disconnect(username, code);
    return context.body(null, 204);
  });
  app.post('/reset', (context) => {
    platform.reset();
    return context.body(null, 204);
  });
  return app;
}
