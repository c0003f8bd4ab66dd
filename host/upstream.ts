import { X509Certificate } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import http from 'node:http';
import type { Duplex, Readable } from 'node:stream';
import { createSecureContext, rootCertificates, type SecureContext } from 'node:tls';
import { describe, openConnection, type Route, UpstreamError } from './connection.ts';

/** A body that is passed on as it comes. */
export interface Upload {
  stream: Readable;
  length: number;
}

export interface UpstreamRequest extends Route {
  method: string;
  headers: Record<string, string>;
  body?: Upload;
  signal?: AbortSignal;
}

export interface UpstreamAnswer {
  /** Where the answer came from, after redirects. */
  url: URL;
  status: number;
  headers: http.IncomingHttpHeaders;
  /** Undefined until the body has been read. */
  length: number | undefined;
  /** Whoever doesn't read it to its end destroys it. */
  body: Readable;
}

/** Enough for a long token and a long query in one header. */
export const maxHeaderSize = 1024 * 1024;

const idleMs = 10_000;
const maxRedirects = 5;

/** A file without a certificate would be passed over, and every server of that authority refused. */
async function readCertificates(file: string): Promise<string> {
  const written = await readFile(file, 'utf8');
  try {
    new X509Certificate(written);
  } catch (cause) {
    throw new Error(`${file} holds no certificate in the form PEM`, { cause });
  }
  return written;
}

/** The connections to the servers behind the relay. */
export class Upstream {
  private readonly kept: http.Agent;
  private readonly single: http.Agent;

  private constructor(trusted?: SecureContext) {
    this.kept = new CheckedAgent(trusted, { keepAlive: true, timeout: idleMs });
    this.single = new CheckedAgent(trusted);
  }

  static async trusting(authorities: string[] = []): Promise<Upstream> {
    if (authorities.length === 0) return new Upstream();
    const own = await Promise.all(authorities.map(readCertificates));
    return new Upstream(createSecureContext({ ca: [...rootCertificates, ...own] }));
  }

  close(): void {
    this.kept.destroy();
    this.single.destroy();
  }

  /** Follows redirects within the target's origin; one that leads elsewhere is the answer. */
  async send(request: UpstreamRequest): Promise<UpstreamAnswer> {
    let current = request;
    for (let redirects = 0; redirects <= maxRedirects; redirects++) {
      const answer = await this.exchange(current);
      const next = redirected(current, answer);
      if (!next) return answer;
      answer.body.destroy();
      current = next;
    }
    throw new UpstreamError('connection', `${request.target.host} redirects without end`);
  }

  private exchange(message: UpstreamRequest): Promise<UpstreamAnswer> {
    const { target, method, body, timeoutMs, signal } = message;
    // A kept connection can end just as it is used again. Reading again is harmless, writing is not.
    const reads = isRead(message);
    return new Promise((resolve, reject) => {
      const options: RoutedOptions = {
        route: message,
        agent: reads ? this.kept : this.single,
        method,
        path: target.pathname + target.search,
        headers: {
          ...message.headers,
          host: target.host,
          ...(body && { 'content-length': body.length }),
        },
        maxHeaderSize,
        timeout: timeoutMs,
        signal,
      };
      const request = http.request(options);
      let answer: http.IncomingMessage | undefined;
      request.on('timeout', () =>
        (answer ?? request).destroy(new UpstreamError('timeout', `${target.host} fell silent`)),
      );
      request.on('error', (error) => {
        const ended = request.reusedSocket && !answer && !(error instanceof UpstreamError);
        if (ended && !signal?.aborted) resolve(this.exchange(message));
        else reject(asUpstreamError(error));
      });
      request.on('response', (response) => {
        answer = response;
        const { statusCode: status = 0, headers } = response;
        // These tell the length of a body that they don't bring.
        const isEmpty = method === 'HEAD' || status === 204 || status === 304;
        const told = isEmpty ? undefined : headers['content-length'];
        const length = told === undefined ? undefined : Number(told);
        resolve({ url: target, status, headers, length, body: response });
      });
      if (body) body.stream.pipe(request);
      else request.end();
    });
  }
}

/** What can be asked again without any harm. */
const isRead = ({ method, body }: UpstreamRequest) => /^(GET|HEAD)$/.test(method) && !body;

function redirected(request: UpstreamRequest, answer: UpstreamAnswer): UpstreamRequest | undefined {
  const { location } = answer.headers;
  const repeats = isRead(request) && [301, 302, 303, 307, 308].includes(answer.status);
  const readsNext = request.method === 'POST' && answer.status === 303;
  if (!(repeats || readsNext) || !location || !URL.canParse(location, request.target)) return undefined;
  const target = new URL(location, request.target);
  if (target.origin !== request.target.origin) return undefined;
  return readsNext ? { ...request, target, method: 'GET', body: undefined } : { ...request, target };
}

export const asUpstreamError = (error: unknown) =>
  error instanceof UpstreamError ? error : new UpstreamError('connection', describe(error), { cause: error });

interface RoutedOptions extends http.RequestOptions {
  route: Route;
}

/** Keeps a connection only for requests to the same server, through the same proxy, under the same check. */
class CheckedAgent extends http.Agent {
  constructor(
    private readonly trusted?: SecureContext,
    options?: http.AgentOptions,
  ) {
    super(options);
  }

  override getName(options?: http.ClientRequestArgs): string {
    const { target, proxy, fingerprints } = (options as RoutedOptions).route;
    return JSON.stringify([target.origin, proxy?.host, proxy?.port, fingerprints]);
  }

  override createConnection(
    options: http.ClientRequestArgs,
    callback?: (error: Error | null, socket: Duplex) => void,
  ): undefined {
    openConnection((options as RoutedOptions).route, this.trusted).then(
      (socket) => callback?.(null, socket),
      (error) => callback?.(error, undefined as never),
    );
  }
}
