import type { MiddlewareHandler } from 'hono';

/** Refuses what a page of another origin asks for. Programs that are no browser send neither header. */
export const ownPagesOnly: MiddlewareHandler = async (c, next) => {
  const site = c.req.header('sec-fetch-site');
  const origin = c.req.header('origin');
  const own = site ? site === 'same-origin' : !origin || hostOf(origin) === c.req.header('host');
  if (own) return next();
  return c.json({ error: 'forbidden', message: 'Only the application itself may ask for this' }, 403);
};

const hostOf = (origin: string) => (URL.canParse(origin) ? new URL(origin).host : undefined);
