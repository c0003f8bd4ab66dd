import type { HttpBindings } from '@hono/node-server';
import { type Context, Hono, type MiddlewareHandler } from 'hono';
import { hold } from './bodies.ts';
import { callerFor } from './caller.ts';
import { failurePage } from './failure_page.ts';
import { ownPagesOnly } from './own_pages.ts';
import { checkOrigin } from './refusals.ts';
import { siblings } from './security_headers.ts';
import { applicationOf, type CurrentSettings } from './settings.ts';
import type { Upstream, UpstreamRequest } from './upstream.ts';
import { warnOnce } from './warn_once.ts';

const timeoutMs = 20_000;
const largestPage = 10 * 1024 * 1024;

/**
 * Serves a server's page to a frame of the application, with a script channel: what the page posts to
 * `window[channel]` arrives as a message at the frame's parent.
 */
export function webView(upstream: Upstream, currentSettings: CurrentSettings, ownName?: string) {
  const app = new Hono<{ Bindings: HttpBindings }>();
  const host = (c: Context) => c.req.header('host') ?? '';
  const application = (c: Context) => applicationOf(host(c), ownName);
  app.use(async (c, next) => (application(c) ? framesOnly : ownPagesOnly)(c, next));
  app.use(async (c, next) => {
    if (!ownName || application(c)) return next();
    return c.redirect(`//${ownName}.${host(c)}/web-view${new URL(c.req.url).search}`);
  });
  app.get('/', async (c) => {
    const { url = '', channel = '' } = c.req.query();
    const rules = { 'cache-control': 'no-store', 'content-security-policy': sandbox(application(c)) };
    const language = c.req.header('accept-language');
    const fail = (status: 400 | 403 | 502) => c.html(failurePage(language), status, rules);
    if (!/^[A-Za-z_$][\w$]*$/.test(channel) || !URL.canParse(url)) {
      warnOnce('A page of a server needs a whole address, and a plain name for its channel');
      return fail(400);
    }
    const target = new URL(url);
    const settings = await currentSettings();
    try {
      checkOrigin(target, settings);
    } catch {
      return fail(403);
    }
    const headers = {
      accept: 'text/html',
      'accept-language': language ?? '*',
      ...callerFor(target, c.env.incoming, settings),
    };
    const { signal } = c.req.raw;
    const request = { target, method: 'GET', headers, fingerprints: [], timeoutMs, signal };
    try {
      const page = await load(upstream, request);
      return c.body(new Uint8Array(withChannel(page.html, page.url, channel)), 200, {
        ...rules,
        'content-type': page.type,
        'referrer-policy': 'strict-origin-when-cross-origin',
      });
    } catch (error) {
      const reason = (error as Error).message;
      if (!signal.aborted) warnOnce(`A page of ${target.origin} can't be loaded: ${reason}`);
      return fail(502);
    }
  });
  return app;
}

/** Neither in a window of its own nor for what another page in the web view wants to read. */
const framesOnly: MiddlewareHandler = async (c, next) => {
  const destination = c.req.header('sec-fetch-dest') ?? 'iframe';
  return destination === 'iframe' ? next() : c.text('This page belongs into the application.', 403);
};

/** None of the application's stores can be reached: the page has another origin, or none at all. */
const sandbox = (application: string | undefined) =>
  application === undefined
    ? 'sandbox allow-scripts allow-forms'
    : `sandbox allow-scripts allow-forms allow-same-origin; frame-ancestors ${application}${siblings(application)}`;

async function load(upstream: Upstream, request: UpstreamRequest) {
  const { url, status, headers, body } = await upstream.send(request);
  try {
    const type = headers['content-type'] ?? 'text/html';
    if (status !== 200 || !type.startsWith('text/html')) {
      throw new Error(`the server answered ${status}, ${type}.`);
    }
    const { bytes, isWhole } = await hold(body, largestPage);
    if (!isWhole) throw new Error('it is too large.');
    return { url, type, html: bytes };
  } finally {
    body.destroy();
  }
}

/** A byte order mark, comments, the document type. */
const beforeHead = /^(\xEF\xBB\xBF)?((\s|<!--((?!-->).)*-->|<\?[^>]*>)*<!doctype[^>]*>)?/is;

/** Puts the channel before everything else in the page, whatever encoding the page is in. */
function withChannel(page: Buffer, url: URL, channel: string): Buffer {
  const html = page.toString('latin1');
  const start = beforeHead.exec(html)?.[0].length ?? 0;
  const base = `<base href="${url.href.replaceAll('&', '&amp;')}">`;
  const post = `message => parent.postMessage({ webView: '${channel}', message: String(message) }, '*')`;
  const script = `<script>window.${channel} = { postMessage: ${post} };</script>`;
  return Buffer.from(html.slice(0, start) + base + script + html.slice(start), 'latin1');
}
