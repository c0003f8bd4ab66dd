import type { MiddlewareHandler } from 'hono';
import { isLoopback } from './settings.ts';

/** What every answer says about itself, unless its route has said more. */
export const securityHeaders: MiddlewareHandler = async (c, next) => {
  await next();
  const { headers } = c.res;
  if (!headers.has('content-security-policy')) {
    headers.set('content-security-policy', contentPolicy(c.req.header('host') ?? '', c.req.path));
  }
  headers.set('x-content-type-options', 'nosniff');
  if (!headers.has('referrer-policy')) headers.set('referrer-policy', 'same-origin');
};

/**
 * One library that looks at pictures makes functions from text. It may do so in a worker of its own, which can't
 * reach the pages.
 */
const makesFunctions = (path: string) => /^\/assets\/display_reader\.worker-[\w-]+\.js$/.test(path);

function contentPolicy(host: string, path: string): string {
  const frames = `'self'${siblings(host)}`;
  // Always: a phone keeps the start page, and what it allows, until there is a new one.
  const webViews = /^[\w.-]+(:\d+)?$/.test(host) ? ` *.${host}` : '';
  return [
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval'${makesFunctions(path) ? " 'unsafe-eval'" : ''}`,
    "worker-src 'self' blob:",
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https:",
    "media-src 'self' data: blob: https:",
    "font-src 'self' data:",
    "connect-src 'self' data: blob: ws: wss: https:",
    `frame-src ${frames}${webViews}`,
    `frame-ancestors ${frames}`,
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self'",
  ].join('; ');
}

/** On one's own machine each simulated phone has a host name, and a page shows several side by side. */
export function siblings(host: string): string {
  if (!isLoopback(host)) return '';
  const port = /:\d+$/.exec(host)?.[0] ?? '';
  return ` http://localhost${port} http://*.localhost${port}`;
}
