export interface HttpRequest {
  method: string;
  /** The whole address. */
  url: string;
  headers: Record<string, string>;
  body?: string | Uint8Array;
  timeoutMs: number;
  proxy?: { host: string; port: number };
  /** SHA-256 fingerprints that the server's certificate may have; empty for no pinning. */
  fingerprints: readonly string[];
}

export interface HttpResponse {
  status: number;
  /** Names in lower case. */
  headers: Record<string, string>;
  body: Uint8Array;
}

export type HttpFailure = 'connection' | 'timeout' | 'certificate' | 'forbidden';

/** No answer came from the server. */
export class HttpTransportError extends Error {
  constructor(
    readonly failure: HttpFailure,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
    this.name = 'HttpTransportError';
  }
}

export interface HttpTransport {
  /** Answers whatever status the server gave; throws an `HttpTransportError` when it gave none. */
  send(request: HttpRequest): Promise<HttpResponse>;
}
