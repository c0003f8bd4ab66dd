import {
  type HttpRequest,
  type HttpResponse,
  type HttpTransport,
  HttpTransportError,
} from '../http/http_transport';

/** Straight to the server, as Node reaches it: no proxy and no pinning, but the same failures. */
export const directHttp: HttpTransport = {
  async send({ method, url, headers, body, timeoutMs }: HttpRequest): Promise<HttpResponse> {
    try {
      const response = await fetch(url, {
        method: method.toUpperCase(),
        headers,
        body: body as BodyInit | undefined,
        signal: AbortSignal.timeout(timeoutMs),
      });
      return {
        status: response.status,
        headers: Object.fromEntries(response.headers),
        body: new Uint8Array(await response.arrayBuffer()),
      };
    } catch (error) {
      throw new HttpTransportError(failureOf(error), 'The server gave no answer', { cause: error });
    }
  },
};

function failureOf(error: unknown) {
  if (error instanceof DOMException && error.name === 'TimeoutError') return 'timeout';
  const code = String((error as { cause?: { code?: unknown } }).cause?.code);
  return /CERT|SSL|TLS/.test(code) ? 'certificate' : 'connection';
}
