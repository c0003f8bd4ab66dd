import { type Context, Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { type Failure, type HttpProxy, type Route, UpstreamError } from './connection.ts';
import { ownPagesOnly } from './own_pages.ts';
import { checkOrigin, refuse } from './refusals.ts';
import { type CurrentSettings, defaultAddress, type HostSettings, isLoopback } from './settings.ts';
import type { Upstream, UpstreamAnswer } from './upstream.ts';

interface Envelope extends Route {
  method: string;
  headers: Record<string, string>;
}

const methods = ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE'];
const maxBodySize = 100 * 1024 * 1024;
const maxTimeoutMs = 10 * 60 * 1000;

/** These belong to one connection, and each side of the relay has its own. */
const connectionHeader =
  /^(accept-encoding|connection|content-length|expect|host|keep-alive|proxy-.+|te|trailer|transfer-encoding|upgrade)$/i;

/**
 * Sends a page's request on to a server, through the proxy and under the certificate check that the page
 * names. It keeps nothing, and logs nothing of what it carries.
 */
export function relay(upstream: Upstream, currentSettings: CurrentSettings): Hono {
  const app = new Hono();
  const tooLarge = () => refusal(new UpstreamError('forbidden', 'The request is too large'));
  app.post('/', ownPagesOnly, bodyLimit({ maxSize: maxBodySize, onError: tooLarge }), async (c) => {
    try {
      const envelope = readEnvelope(c.req.header('x-relay'));
      checkAllowed(envelope, await currentSettings(), c.req.header('host') ?? '');
      const answer = await upstream.send({
        ...envelope,
        headers: { ...messageHeaders(envelope.headers), 'accept-encoding': acceptedEncoding(c) },
        body: new Uint8Array(await c.req.arrayBuffer()),
        signal: c.req.raw.signal,
      });
      return relayed(answer);
    } catch (error) {
      return refusal(error);
    }
  });
  return app;
}

function readEnvelope(header: string | undefined): Envelope {
  let sent: Record<string, unknown>;
  try {
    sent = Object(JSON.parse(Buffer.from(header ?? '', 'base64url').toString()));
  } catch {
    // The parser's own message would quote the text, and so perhaps a token.
    throw unreadable('it is not JSON');
  }
  const { url, headers, timeoutMs, proxy, fingerprints } = sent;
  const method = String(sent.method).toUpperCase();
  if (!methods.includes(method)) throw unreadable('method');
  if (typeof url !== 'string' || !URL.canParse(url)) throw unreadable('url');
  if (!isTextRecord(headers)) throw unreadable('headers');
  if (!Number.isInteger(timeoutMs) || Number(timeoutMs) <= 0) throw unreadable('timeoutMs');
  if (!Array.isArray(fingerprints) || !fingerprints.every(isText)) throw unreadable('fingerprints');
  return {
    method,
    target: new URL(url),
    headers,
    timeoutMs: Math.min(Number(timeoutMs), maxTimeoutMs),
    proxy: proxy == null ? undefined : readProxy(proxy),
    fingerprints,
  };
}

function readProxy(sent: unknown): HttpProxy {
  const { host, port } = sent as Record<string, unknown>;
  if (!isText(host) || !/^[\w.:-]+$/.test(host)) throw unreadable('proxy');
  if (!Number.isInteger(port) || Number(port) < 1 || Number(port) > 65_535) throw unreadable('proxy');
  return { host, port: Number(port) };
}

const isText = (value: unknown) => typeof value === 'string';
const isTextRecord = (value: unknown): value is Record<string, string> =>
  typeof value === 'object' && value !== null && Object.values(value).every(isText);
const unreadable = (part: string) => new UpstreamError('forbidden', `The request can't be relayed: ${part}`);

function checkAllowed({ target, proxy }: Envelope, settings: HostSettings, pageHost: string): void {
  checkOrigin(target, settings);
  if (!proxy || settings.proxies?.includes(`${proxy.host}:${proxy.port}`)) return;
  const ownMachine = settings.pagesMayNameProxy ?? isLoopback(settings.address ?? defaultAddress);
  if (ownMachine && isLoopback(pageHost)) return;
  throw refuse(
    `The proxy ${proxy.host}:${proxy.port} is not among those of this host`,
    'To allow it, add it to "proxies" in the settings',
  );
}

const messageHeaders = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !connectionHeader.test(name)));

/** The page's browser unpacks the body, so it decides how the server may pack it. */
const acceptedEncoding = (c: Context) => c.req.header('accept-encoding') ?? 'identity';

function relayed({ status, headers: received, body }: UpstreamAnswer): Response {
  const { 'content-encoding': encoding, ...rest } = received;
  const texts = Object.entries(rest).map(([name, value]) => [name, [value].flat().join(', ')]);
  const answer = { status, headers: messageHeaders(Object.fromEntries(texts)) };
  const headers = new Headers({
    'cache-control': 'no-store',
    'content-type': 'application/octet-stream',
    'x-relay-response': Buffer.from(JSON.stringify(answer)).toString('base64url'),
  });
  if (encoding && body.length > 0) headers.set('content-encoding', encoding);
  return new Response(new Uint8Array(body), { headers });
}

function refusal(error: unknown): Response {
  const failure: Failure = error instanceof UpstreamError ? error.failure : 'connection';
  const message = error instanceof Error ? error.message : String(error);
  return Response.json({ error: failure, message }, { status: failure === 'forbidden' ? 403 : 502 });
}
