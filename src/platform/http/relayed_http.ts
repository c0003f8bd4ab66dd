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
    const patience = new Patience(request.timeoutMs + relayMarginMs);
    const { answer, bytes } = await relay(headerOf(request), body, patience)
      .catch(unreachable)
      .finally(() => patience.end());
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

async function relay(head: string, body: string | Uint8Array | undefined, patience: Patience) {
  const answer = await fetch('/relay', {
    method: 'POST',
    headers: { 'x-relay': head, 'content-type': 'application/octet-stream' },
    body: body as BodyInit | undefined,
    signal: patience.signal,
  });
  patience.renew();
  const watched = answer.body?.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      transform(part, passedOn) {
        patience.renew();
        passedOn.enqueue(part);
      },
    }),
  );
  return { answer, bytes: new Uint8Array(await new Response(watched).arrayBuffer()) };
}

/** Ends a request on whose way nothing moves. A large file on a slow line may take its time. */
class Patience {
  private readonly limit = new AbortController();
  private timer?: ReturnType<typeof setTimeout>;
  readonly signal = this.limit.signal;

  constructor(private readonly ms: number) {
    this.renew();
  }

  renew() {
    this.end();
    this.timer = setTimeout(
      () => this.limit.abort(new DOMException('Nothing moved', 'TimeoutError')),
      this.ms,
    );
  }

  end() {
    clearTimeout(this.timer);
  }
}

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
