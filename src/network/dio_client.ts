import { ConfigHolder } from '@/core/configuration/config_holder';
import { serverConfigRepository } from '@/core/configuration/server_config.repository';
import { translator } from '@/core/localization/translator';
import type { CredentialsModel } from '@/models/credentials.model';
import { NetworkRequestType } from '@/models/network_request_type';
import { type HttpResponse, HttpTransportError } from '@/platform/http/http_transport';
import { platform } from '@/platform/platform';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/logging';
import { NetworkResponseModel } from './network_response.model';
import { getProxy } from './proxy.model';
import {
  type ContentType,
  contentTypes,
  decodeBody,
  encodeBody,
  isOwnServer,
  joinAddress,
  type Parameters,
} from './request_encoding';
import { isReplaceable, type KeptResponse, ResponseCache } from './response_cache';

const timeoutMs = 20_000;

interface Role {
  profile: string;
  idInstitution: number;
}

interface RequestOptions {
  requestType: NetworkRequestType;
  path: string;
  queryParameters?: Parameters;
  body?: Parameters;
  contentType?: ContentType;
  responseType?: 'json' | 'bytes';
  headers?: Record<string, string>;
  useDefaultHeaders?: boolean;
  useDefaultQueryParams?: boolean;
  /** As whom the person acted when they asked for this; as whom they act now when absent. */
  role?: Role | null;
  /** Left in memory, to stand in when the server fails later. */
  isKept?: boolean;
}
type Options<Names extends keyof RequestOptions> = Pick<RequestOptions, Names>;

/** What the client is built on; the next request after `reload` builds it anew. */
interface Connection {
  apiUrl: string;
  proxy: { host: string; port: number } | undefined;
  cache: ResponseCache | undefined;
}

/** Something that the server has taken. Answers that were asked for before don't know it. */
export interface AcceptedRequest {
  path: string;
  body: Parameters;
  acceptedAt: number;
}

/** In whose name the client asks. */
interface Requester {
  readonly credentials: CredentialsModel;
  /** Answers whether a request that was refused with the given token can be sent again. */
  renewToken(refusedToken: string | null): Promise<boolean>;
  passiveModeActive(): Promise<boolean>;
}

/** The one client for the server platform. HTTP errors are answers, not exceptions. */
export class DioClient {
  readonly acceptedRequests = new EventStream<AcceptedRequest>();
  /** Set by the session before anything is asked. */
  requester!: Requester;
  private connection: Promise<Connection> | undefined;

  get(
    path: string,
    options: Options<
      'queryParameters' | 'responseType' | 'useDefaultHeaders' | 'useDefaultQueryParams' | 'role' | 'isKept'
    > = {},
  ) {
    return this.performRequest({ ...options, path, requestType: NetworkRequestType.get });
  }

  post(
    path: string,
    options: Options<
      'body' | 'contentType' | 'headers' | 'useDefaultHeaders' | 'useDefaultQueryParams' | 'role'
    > = {},
  ) {
    return this.performRequest({ ...options, path, requestType: NetworkRequestType.post });
  }

  put(path: string, options: Options<'body'> = {}) {
    return this.performRequest({ ...options, path, requestType: NetworkRequestType.put });
  }

  delete(path: string, options: Options<'queryParameters'> = {}) {
    return this.performRequest({ ...options, path, requestType: NetworkRequestType.delete });
  }

  /** Takes up a changed server instance, proxy or person: nothing kept for the earlier one is used again. */
  reload() {
    this.connection = undefined;
  }

  private async performRequest(options: RequestOptions): Promise<NetworkResponseModel> {
    const start = Date.now();
    const response = await this.send(options);
    const status = response?.status ?? '';
    const line = `${options.requestType} ${options.path}; Response: ${status} in ${Date.now() - start}ms`;
    void Utils.log(line);
    if (!response) return new NetworkResponseModel(-1);
    const mediaType = response.headers['content-type'] ?? '';
    const data =
      options.responseType === 'bytes'
        ? response.body
        : decodeBody(response.body, mediaType, (error) => void Utils.logError(error));
    const answer = new NetworkResponseModel(response.status, data, response.requestedAt);
    if (answer.isSuccess && options.requestType !== NetworkRequestType.get) {
      const { path, body = {} } = options;
      this.acceptedRequests.add({ path, body, acceptedAt: performance.now() });
    }
    return answer;
  }

  /** Undefined when no response came. */
  private async send(options: RequestOptions): Promise<(HttpResponse & Partial<KeptResponse>) | undefined> {
    const pending = this.connect();
    const connection = await pending;
    const [fingerprints] = await Promise.all([
      // Asked for each time: the operator can change them, and a phone that started without a network has none yet.
      serverConfigRepository.getAllowedSHAFingerprints(),
      ConfigHolder.followTimeZone(),
    ]);
    // Somebody else may have signed in meanwhile, or chosen another server: nothing leaves in their name.
    if (this.connection !== pending) return undefined;
    const { queryParameters, useDefaultHeaders = true, useDefaultQueryParams = true } = options;
    const isBodyRequest = [NetworkRequestType.post, NetworkRequestType.put].includes(options.requestType);
    const defaults = useDefaultQueryParams ? this.defaultParameters(options.role) : {};
    const query = isBodyRequest ? { ...queryParameters } : { ...queryParameters, ...defaults };
    const body = isBodyRequest ? { ...options.body, ...defaults } : undefined;
    const url = joinAddress(connection.apiUrl, options.path, query);
    if (!URL.canParse(url)) return undefined;
    const isAuthorized = useDefaultHeaders && isOwnServer(url, connection.apiUrl);

    const attempt = () => this.transmit({ ...connection, fingerprints }, url, options, body, isAuthorized);
    const requestedAt = performance.now();
    const tokenUsed = this.requester.credentials.accessToken;
    let response = await attempt();
    if (response?.status === 401 && isAuthorized && (await this.requester.renewToken(tokenUsed))) {
      // Once per request: a second refusal is the server's last word. And never in the name of somebody else.
      if (this.connection === pending) response = await attempt();
    }
    const { requestType, isKept = requestType === NetworkRequestType.get } = options;
    if (!isKept || !connection.cache) return response;
    return this.throughCache(connection.cache, url, response, requestedAt);
  }

  private throughCache(
    cache: ResponseCache,
    url: string,
    response: HttpResponse | undefined,
    requestedAt: number,
  ) {
    if (response && response.status >= 200 && response.status <= 299) {
      cache.store(url, { ...response, requestedAt });
      return response;
    }
    if (response && !isReplaceable(response.status)) return response;
    const kept = cache.get(url);
    return kept ? { ...kept, status: 304 } : response;
  }

  private async transmit(
    { apiUrl, proxy, fingerprints }: Connection & { fingerprints: readonly string[] },
    url: string,
    options: RequestOptions,
    body: Parameters | undefined,
    isAuthorized: boolean,
  ): Promise<HttpResponse | undefined> {
    const { contentType = 'form' } = options;
    const headers: Record<string, string> = { ...options.headers };
    if (body) headers['content-type'] ??= contentTypes[contentType];
    if (isAuthorized) {
      const { tokenType, accessToken } = this.requester.credentials;
      headers.authorization = accessToken ? `${tokenType} ${accessToken}` : '';
    }
    try {
      const response = await platform.http.send({
        ...{ method: options.requestType.toUpperCase(), url, headers, timeoutMs, proxy },
        fingerprints: isOwnServer(url, apiUrl) ? fingerprints : [],
        body: body && encodeBody(body, contentType),
      });
      // A way to another server that isn't followed is no answer, though its status looks like a success.
      return response.status >= 300 && response.status !== 304 && response.status < 400
        ? undefined
        : response;
    } catch (error) {
      if (!(error instanceof HttpTransportError)) throw error;
      void Utils.log(`No response: ${error.failure}, ${error.message}`);
      return undefined;
    }
  }

  private defaultParameters(role: RequestOptions['role']): Parameters {
    const { profile, idInstitution } = role ?? this.requester.credentials;
    return {
      profile: profile ?? '',
      idInstitution: `[${idInstitution ?? 0}]`,
      language: translator.currentLanguage,
      timezone: ConfigHolder.timeZone,
    };
  }

  private connect(): Promise<Connection> {
    this.connection ??= this.build().catch((error) => {
      this.connection = undefined;
      throw error;
    });
    return this.connection;
  }

  private async build(): Promise<Connection> {
    const { apiUrl } = ConfigHolder;
    const { isEnabled, ip, port } = getProxy();
    const isPassive = await this.requester.passiveModeActive();
    return {
      apiUrl,
      proxy: isEnabled ? { host: ip, port: Number(port) } : undefined,
      cache: isPassive ? undefined : new ResponseCache(),
    };
  }
}

export const dioClient = new DioClient();
