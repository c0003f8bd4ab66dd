import { fromBase64Url, toBase64Url } from '@/utils/base64_url';
import {
  type HttpFailure,
  type HttpResponse,
  type HttpTransport,
  HttpTransportError,
} from './http_transport';

/**
 * Through the host's relay: a page can neither check a certificate's fingerprint nor choose a proxy, and the
 * server platform answers no page of another origin.
 */
export const relayedHttp: HttpTransport = {
  async send({ body, ...request }) {
    const answer = await relay(headerOf(request), body, request.timeoutMs);
    const bytes = new Uint8Array(await bodyOf(answer));
    const head = answer.headers.get('x-relay-response');
    if (!head) throw failureOf(answer.status, new TextDecoder().decode(bytes));
    const { status, headers } = JSON.parse(new TextDecoder().decode(fromBase64Url(head))) as Omit<
      HttpResponse,
      'body'
    >;
    return { status, headers, body: bytes };
  },
};

const headerOf = (request: object) => toBase64Url(new TextEncoder().encode(JSON.stringify(request)));

// The relay keeps to the time limit itself; a little later the way to the host must be what hangs.
const relayMarginMs = 2000;

const relay = (head: string, body: string | Uint8Array | undefined, timeoutMs: number) =>
  fetch('/relay', {
    method: 'POST',
    headers: { 'x-relay': head, 'content-type': 'application/octet-stream' },
    body: body as BodyInit | undefined,
    signal: AbortSignal.timeout(timeoutMs + relayMarginMs),
  }).catch(unreachable);

const bodyOf = (answer: Response) => answer.arrayBuffer().catch(unreachable);

function unreachable(cause: unknown): never {
  const isTimeout = cause instanceof DOMException && cause.name === 'TimeoutError';
  throw new HttpTransportError(isTimeout ? 'timeout' : 'connection', 'The host gave no answer', { cause });
}

function failureOf(status: number, text: string) {
  try {
    const { error, message } = JSON.parse(text) as { error: HttpFailure; message: string };
    return new HttpTransportError(error, message);
  } catch (cause) {
    return new HttpTransportError('connection', `The host answered with status ${status}`, { cause });
  }
}
