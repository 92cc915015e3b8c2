import { buildSettings } from '../../platform/buildSettings';
import type { JsonMap } from '../json/json';
import { BackgroundFailure } from '../loading';
import { maskSecrets } from '../log/mask';
import { requestLanguage } from '../texts/language';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { Access } from './access';
import { readBytes, readJson, readRaw } from './answers';
import { failureContent, type CallName } from './callTexts';
import {
  ConnectionFailure,
  failureDetails,
  GatewayFailure,
  SessionFailure,
  StateFailure,
  TimeoutFailure,
} from './errors';
import { errorTitle } from './errorTexts';
import type { Foreground } from './foreground';
import { TokenWatch, type ClientReports } from './reports';
import {
  accountPath,
  type AccountVersion,
  checkAccountRoute,
  joinAddress,
  originOf,
  versionOf,
  withQuery,
} from './servers';
import type { Answer, Transport } from './transport';

export interface ServerOptions {
  /** A server other than the current one. The user's token never goes there. */
  server?: string;
  /** Sends no user token; such a call survives a sign-out. */
  anonymous?: boolean;
  /** Override the client's own headers, and can bring a token for another `server`. */
  headers?: Record<string, string>;
}

export interface TransferOptions extends ServerOptions {
  /** Shows no notice; the caller reports the failure. */
  quiet?: boolean;
  /** Keeps the texts of the request out of logs and notices. */
  secret?: boolean;
  /** The time limit for the whole answer in milliseconds; 30 s by default. */
  timeout?: number;
  signal?: AbortSignal;
  /** Links the log records of one user action, such as a command and its request. */
  operationId?: string;
}

export interface AccountOptions extends TransferOptions {
  /** "POST" by default. */
  method?: string;
  /** The query of a GET, otherwise the JSON body. */
  params?: JsonMap;
  /** Also accepts a list, as { content: […] }, and null or "no content", as { content: null }. */
  anyContent?: boolean;
  /** Returns any JSON object, even a refusal. Also sent in the background; always `anonymous` and `quiet`. */
  raw?: boolean;
}

interface Body {
  query?: JsonMap;
  body?: string | Blob | FormData;
  type?: string;
}

const userAgent = 'QelvoControl/1.0  (Windows NT 10.0; Win64; x64; rv:143.0) Gecko/20100101 Firefox/143.0';
const streamHostCount = 50;

/** The client of the new cabinet. */
export class NewCabinetClient {
  private readonly tokenWatch: TokenWatch;
  private streamCount = 0;

  constructor(
    private readonly access: Access,
    private readonly transport: Transport,
    readonly foreground: Foreground,
    private readonly reports: ClientReports,
  ) {
    this.tokenWatch = new TokenWatch(access, reports);
  }

  /** The current server's API version. */
  get version(): AccountVersion {
    return versionOf(this.access.address);
  }

  /** Sends a JSON request with all its options. Shows a notice if it fails, unless `quiet`. */
  accountRequest(path: string, options: AccountOptions = {}): Promise<JsonMap> {
    const { method = 'POST', params, raw, anyContent } = options;
    const body = method === 'GET' ? { query: params } : jsonBody(params);
    if (raw) return this.send(path, method, body, { ...options, anonymous: true, quiet: true }, readRaw);
    return this.send(path, method, body, options, (answer) => readJson(answer, anyContent));
  }

  /** Sends a JSON request without notices. The path is that of v3, without "/api/v3/". */
  v3Call(
    path: string,
    method: string,
    params?: JsonMap,
    options: Pick<AccountOptions, 'anonymous' | 'server' | 'secret'> = {},
  ): Promise<JsonMap> {
    return this.accountRequest(path, { ...options, method, params, quiet: true });
  }

  /** Resolves to the bytes of the answer. */
  upload(
    path: string,
    method: string,
    body: Blob | FormData,
    options: TransferOptions = {},
  ): Promise<{ bytes: Uint8Array<ArrayBuffer> }> {
    const type = body instanceof Blob ? body.type : undefined;
    return this.send(path, method, { body, type }, options, readBytes);
  }

  download(
    path: string,
    query?: JsonMap,
    options: TransferOptions = {},
  ): Promise<{ bytes: Uint8Array<ArrayBuffer>; fileName?: string }> {
    return this.send(path, 'GET', { query }, options, readBytes);
  }

  /**
   * The address and headers for opening an event stream. Browsers open only six connections to a host, and each stream
   * holds one, so streams are spread over the additional hosts that the build settings name for a server.
   */
  streamRequest(
    path: string,
    query?: JsonMap,
    options: ServerOptions = {},
  ): { url: string; headers: Record<string, string> } {
    const server = this.serverFor(options);
    const route = path.replace(/^\//, '');
    const url = joinAddress(server, route.startsWith('api/') ? route : accountPath(versionOf(server), route, 'GET'));
    checkAccountRoute('GET', url);
    const hosts: Record<string, string | undefined> = buildSettings.newCabinet.streamHosts;
    const host = hosts[new URL(server).hostname]?.replace('{n}', String(1 + (this.streamCount++ % streamHostCount)));
    return {
      url: withQuery(host ? url.replace(originOf(url), originOf(host)) : url, query),
      headers: this.headersFor(options),
    };
  }

  /** Called when a stream has failed. Reports a refused token, as for any request. */
  streamRefused(failure: unknown, options: ServerOptions = {}): void {
    if (failure instanceof SessionFailure && this.sendsUserToken(options)) this.tokenWatch.reportRefusal();
  }

  private async send<T extends object>(
    path: string,
    method: string,
    { query, body, type }: Body,
    options: AccountOptions,
    read: (answer: Answer) => T,
  ): Promise<T> {
    const { params, raw, secret, timeout, signal, operationId } = options;
    if (!raw && !this.foreground.isActive) throw new BackgroundFailure(() => this.foreground.whenActive());
    // The user is signing out, so the requests that the home still sends are dropped.
    if (!this.access.token && this.sendsUserToken(options)) throw new StaleAnswer();
    const server = this.serverFor(options);
    const url = withQuery(joinAddress(server, accountPath(versionOf(server), path, method)), query);
    const headers = this.headersFor(options);
    if (type) headers['content-type'] = type;
    const call = { method, path, params, secret };
    const limits = { timeout, signal, operationId, isOfAccount: !options.anonymous };
    try {
      return await this.foreground.markFailure(
        this.transport.exchange({ ...call, ...limits, url, headers, body }, read),
      );
    } catch (failure) {
      if (!options.quiet) this.reportFailure(failure, call, options);
      throw failure;
    }
  }

  private reportFailure(failure: unknown, call: CallName, options: AccountOptions) {
    if (failure instanceof StaleAnswer) return;
    if (failure instanceof SessionFailure && this.sendsUserToken(options)) return this.tokenWatch.reportRefusal();
    const isUnreachable = [ConnectionFailure, TimeoutFailure, GatewayFailure].some((kind) => failure instanceof kind);
    const answer = maskSecrets(failureDetails(failure) ?? {}, call.secret ? 'answer' : undefined);
    this.reports.notice({
      title: isUnreachable ? translate('Server connection error') : (errorTitle(answer) ?? translate('Error')),
      details: failureContent(failure, call),
      tone: 'error',
    });
  }

  private serverFor({ server }: ServerOptions): string {
    if (!server && this.access.cabinet !== 'new') throw new StateFailure('The new cabinet is not in force');
    return server || this.access.address;
  }

  private sendsUserToken({ server, anonymous }: ServerOptions): boolean {
    const { cabinet, address } = this.access;
    return !anonymous && cabinet === 'new' && (!server || originOf(server) === originOf(address));
  }

  private headersFor(options: ServerOptions): Record<string, string> {
    const headers = new Headers({ Language: requestLanguage(), 'User-agent': userAgent });
    if (this.sendsUserToken(options)) headers.set('Authorization', `Bearer ${this.access.token}`);
    for (const [name, value] of Object.entries(options.headers ?? {})) headers.set(name, value);
    return Object.fromEntries(headers);
  }
}

function jsonBody(params: JsonMap | undefined): Body {
  return params ? { body: JSON.stringify(params), type: 'application/json;charset=utf-8' } : {};
}
