import { fromBase64Url, toBase64Url } from '@/utils/base64_url';
import {
  type HttpFailure,
  type HttpRequest,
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
    const answer = await relay(headerOf(request), body, request.timeoutMs + relayMarginMs);
    const bytes = new Uint8Array(answer.response as ArrayBuffer);
    const head = answer.getResponseHeader('x-relay-response');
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

/**
 * Ends a request on whose way nothing moves for so long: a large file on a slow line may take its time. `fetch` would
 * not tell how far a file has left.
 */
function relay(head: string, body: HttpRequest['body'], silenceMs: number): Promise<XMLHttpRequest> {
  const request = new XMLHttpRequest();
  request.open('POST', '/relay');
  request.setRequestHeader('x-relay', head);
  request.setRequestHeader('content-type', 'application/octet-stream');
  request.responseType = 'arraybuffer';
  let silence: ReturnType<typeof setTimeout>;
  const onMove = () => {
    clearTimeout(silence);
    silence = setTimeout(() => request.abort(), silenceMs);
  };
  return new Promise((resolve, reject) => {
    const fail = (failure: HttpFailure) => () =>
      reject(new HttpTransportError(failure, 'The host gave no answer'));
    request.upload.onprogress = onMove;
    request.onprogress = onMove;
    request.onload = () => resolve(request);
    request.onerror = fail('connection');
    request.onabort = fail('timeout');
    request.onloadend = () => clearTimeout(silence);
    onMove();
    request.send(body as XMLHttpRequestBodyInit | undefined);
  });
}

function failureOf(status: number, text: string) {
  try {
    const { error, message } = JSON.parse(text) as { error: HttpFailure; message: string };
    return new HttpTransportError(error, message);
  } catch (cause) {
    return new HttpTransportError('connection', `The host answered with status ${status}`, { cause });
  }
}
