import { once } from 'node:events';
import http from 'node:http';
import { connect, isIP, type Socket } from 'node:net';
import * as tls from 'node:tls';
import { warnOnce } from './warn_once.ts';

export interface HttpProxy {
  host: string;
  port: number;
}

export interface Route {
  target: URL;
  proxy?: HttpProxy;
  /** SHA-256 fingerprints of the certificates that the target may show; an empty list accepts any valid one. */
  fingerprints: string[];
  timeoutMs: number;
}

export type Failure = 'connection' | 'timeout' | 'certificate' | 'forbidden';

export class UpstreamError extends Error {
  constructor(
    readonly failure: Failure,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

/** Opens a connection over which a request may leave: the target's certificate has been checked. */
export async function openConnection(route: Route, trusted?: tls.SecureContext): Promise<Socket> {
  const patience = AbortSignal.timeout(route.timeoutMs);
  const { protocol, hostname, host } = route.target;
  const name = hostname.replace(/^\[|\]$/g, '');
  const port = Number(route.target.port || (protocol === 'https:' ? 443 : 80));

  const opening = route.proxy
    ? tunnel(route.proxy, `${hostname}:${port}`, patience)
    : ready(connect({ host: name, port }), 'connect', patience);
  const socket = await opening.catch((error) => {
    warnOnce(`${host} can't be reached: ${error.message}`);
    throw error;
  });
  if (protocol === 'http:') {
    if (route.fingerprints.length === 0) return socket;
    socket.destroy();
    throw refusedCertificate(`${host} has no certificate to compare`);
  }

  const secured = tls.connect({
    socket,
    host: name,
    servername: isIP(name) ? '' : name,
    ALPNProtocols: ['http/1.1'],
    secureContext: trusted,
    // An invalid certificate is refused just below, where the reason is still known.
    rejectUnauthorized: false,
  });
  await ready(secured, 'secureConnect', patience);
  const fault = certificateFault(secured, route.fingerprints);
  if (fault === undefined) return secured;
  secured.destroy();
  throw refusedCertificate(`The certificate of ${host} is refused: ${fault}`);
}

/** People read that there is no connection: only the operator can do something about it. */
function refusedCertificate(reason: string): UpstreamError {
  warnOnce(reason);
  return new UpstreamError('certificate', reason);
}

function certificateFault(socket: tls.TLSSocket, fingerprints: string[]): string | undefined {
  if (!socket.authorized) return String(socket.authorizationError);
  if (fingerprints.length === 0) return undefined;
  const shown = socket.getPeerCertificate().fingerprint256;
  if (fingerprints.map(bareFingerprint).includes(bareFingerprint(shown))) return undefined;
  return `its fingerprint ${shown} is not among "allowedSHAFingerprints"`;
}

const bareFingerprint = (text: string) => text.replace(/[:\s]/g, '').toUpperCase();

async function tunnel(proxy: HttpProxy, target: string, patience: AbortSignal): Promise<Socket> {
  const request = http.request({
    ...proxy,
    method: 'CONNECT',
    path: target,
    headers: { host: target },
    agent: false,
  });
  request.end();
  const [answer, socket] = await waitFor(request, 'connect', patience);
  socket.on('error', leaveToUser);
  if (answer.statusCode === 200) return socket;
  socket.destroy();
  throw new UpstreamError('connection', `The proxy answered ${answer.statusCode}`);
}

/** Whoever uses a connection later hears of its errors too; until then nobody must crash over them. */
const leaveToUser = () => {};

async function ready<S extends Socket>(socket: S, event: string, patience: AbortSignal): Promise<S> {
  await waitFor(socket, event, patience);
  return socket;
}

async function waitFor(source: Socket | http.ClientRequest, event: string, patience: AbortSignal) {
  source.on('error', leaveToUser);
  try {
    return await once(source, event, { signal: patience });
  } catch (cause) {
    source.destroy();
    if (patience.aborted) throw new UpstreamError('timeout', 'No connection in time', { cause });
    throw new UpstreamError('connection', describe(cause), { cause });
  }
}

/** An attempt at several addresses fails with an error that has a code only. */
export function describe(error: unknown): string {
  const { message, code } = error as NodeJS.ErrnoException;
  return message || code || 'The connection failed';
}
