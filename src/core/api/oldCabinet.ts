import type { HttpRequest } from '../../platform/http';
import type { JsonMap } from '../json/json';
import { BackgroundFailure, isBrokenOff } from '../loading';
import { maskSecrets } from '../log/mask';
import { writeDateText } from '../texts/dateText';
import { translate } from '../texts/translate';
import { StaleAnswer } from '../turns';
import type { Access } from './access';
import { readLegacy } from './answers';
import { failureContent, paramsText, type CallName } from './callTexts';
import {
  AccountMovedFailure,
  ConnectionFailure,
  errorCodes,
  failureDetails,
  SessionFailure,
  StateFailure,
  TimeoutFailure,
} from './errors';
import { refusalNotice } from './errorTexts';
import type { Foreground } from './foreground';
import { OldCalls } from './oldCalls';
import { TokenWatch, type ClientReports } from './reports';
import { joinAddress, originOf, withQuery } from './servers';
import type { Answer, Transport } from './transport';

export interface LegacyOptions {
  params?: JsonMap;
  /** 0, the older format, by default; 1 for paths that begin with "v1/". */
  version?: 0 | 1;
  /** "POST" by default; only version 1 supports others. */
  method?: string;
  /** Sent along with the parameters. */
  file?: Blob;
  /** Sends multipart form data even without a file: some calls of version 0 accept nothing else. */
  inParts?: boolean;
  /** Shows no notice; the caller reports the failure. "exceptSessionEnd" still reports the end of the session. */
  quiet?: boolean | 'exceptSessionEnd';
  /** Shows a notice of every failure. By default only the third within a minute has one, and a timeout never. */
  alwaysNotify?: boolean;
  /** Sends no user token; such a call survives a sign-out. It may have a "token" among its parameters. */
  anonymous?: boolean;
  /** A server other than the current one. The user's token never goes there. */
  server?: string;
  /** Keeps the texts of the request out of logs and notices. */
  secret?: boolean;
  /** The time limit for the whole answer in milliseconds; 30 s by default. */
  timeout?: number;
  signal?: AbortSignal;
}

/** Also sent in the background: the user waits for this backup. */
const restoreUploadPath = 'v1/system_backups/backup/personal';
/** API keys for other software: these calls send the token in the header only. */
const apiKeysPath = 'v1/integration/token';
/** Calls whose failures aren't reported to the statistics. */
const uncountedPaths = ['user/login', 'registration/registrate', 'history/program_events'];
const noChartsYet = 5000010031;
/** A single failure is mostly over at the next request. */
const failuresForNotice = 3;
const failureMemory = 60_000;

/** The client of the old cabinet. */
export class OldCabinetClient extends OldCalls {
  private readonly tokenWatch: TokenWatch;
  private recentFailures = 0;

  constructor(
    private readonly access: Access,
    private readonly transport: Transport,
    private readonly foreground: Foreground,
    private readonly reports: ClientReports,
    /** Reports a failed call to the statistics. */
    private readonly countFailure: (text: string) => void = () => {},
  ) {
    super();
    this.tokenWatch = new TokenWatch(access, reports);
  }

  /** Sends any call of the old cabinet. */
  async legacyRequest(path: string, options: LegacyOptions = {}): Promise<JsonMap> {
    const { method = 'POST', server = this.access.address, anonymous, secret, timeout, signal } = options;
    this.checkState(path, options);
    const ownToken: JsonMap = this.sendsUserToken(options) ? { token: this.access.token } : {};
    const params = { ...ownToken, ...options.params };
    const call = { method, path, params, secret };
    const url = joinAddress(server, `api/${path}`);
    let status = 200;
    const read = (answer: Answer) => {
      status = answer.status;
      return readLegacy(answer);
    };
    try {
      const limits = { timeout, signal, isOfAccount: !anonymous };
      const exchange = { ...call, ...limits, ...httpRequest(url, params, options) };
      return await this.foreground.markFailure(this.transport.exchange(exchange, read));
    } catch (failure) {
      this.reportFailure(failure, call, options, status === 200);
      throw failure;
    }
  }

  /** Throws if the call can't be sent now. */
  private checkState(path: string, options: LegacyOptions) {
    if (!this.foreground.isActive && path !== restoreUploadPath)
      throw new BackgroundFailure(() => this.foreground.whenActive());
    if (!options.server && this.access.cabinet !== 'old') throw new StateFailure('The old cabinet is not in force');
    // The user is signing out, so the requests that the home still sends are dropped.
    if (!this.access.token && !options.params?.token && this.sendsUserToken(options)) throw new StaleAnswer();
  }

  private sendsUserToken({ anonymous, server }: LegacyOptions): boolean {
    const { cabinet, address } = this.access;
    return !anonymous && cabinet === 'old' && (!server || originOf(server) === originOf(address));
  }

  private reportFailure(failure: unknown, call: CallName, options: LegacyOptions, mayNotify: boolean) {
    if (failure instanceof StaleAnswer) return;
    if (failure instanceof AccountMovedFailure) return this.reports.accountMoved(failure.details);
    const callText = `${call.path}:${paramsText(call)}\r\n${failureContent(failure, call)}`;
    if (!uncountedPaths.includes(call.path)) this.countFailure(callText);
    if (errorCodes(failureDetails(failure) ?? {}).includes(noChartsYet))
      return this.reports.notice({ title: translate('refusal.noCharts'), tone: 'success' });
    if (options.quiet === true) return;
    if (failure instanceof SessionFailure) return this.sendsUserToken(options) && this.tokenWatch.reportRefusal();
    if (this.isNoticeDue(failure, options) && mayNotify)
      this.reports.notice({ ...noticeFor(failure, callText, call), tone: 'error' });
  }

  /** Whether to show a notice. Counts the failure, unless the options or its kind decide already. */
  private isNoticeDue(failure: unknown, { quiet, alwaysNotify }: LegacyOptions): boolean {
    // Calls broken off by the background or a lost connection are repeated, or reported by their callers.
    if (quiet || isBrokenOff(failure)) return false;
    return alwaysNotify || (this.countRecentFailure() && !(failure instanceof TimeoutFailure));
  }

  /** Counts a failure. Returns whether there were enough of them lately for a notice. */
  private countRecentFailure(): boolean {
    setTimeout(() => (this.recentFailures = 0), failureMemory);
    return ++this.recentFailures >= failuresForNotice;
  }
}

function noticeFor(failure: unknown, callText: string, { secret }: CallName): { title: string; details: string } {
  const answer = failureDetails(failure);
  if (answer) {
    const { title, details } = refusalNotice(maskSecrets(answer, secret ? 'answer' : undefined));
    return { title, details: `${details} ${callText}` };
  }
  const isLost = failure instanceof ConnectionFailure;
  const details = isLost ? callText : `${writeDateText(new Date())} ${callText}`;
  if (!isLost && !(failure instanceof TimeoutFailure)) return { title: translate('Error'), details };
  const hint = translate('Check the availability of the internet.');
  return { title: translate('Server connection error'), details: `${hint}\r\n\r\n${details}` };
}

/**
 * Version 0 takes a form with all parameters in one field. Version 1 takes the bare token in a header, and JSON, or
 * with a file one form field for each parameter. A GET sends its parameters in the address, but never the token.
 */
function httpRequest(url: string, params: JsonMap, options: LegacyOptions): HttpRequest {
  const { version = 0, method = 'POST', file, inParts } = options;
  if (version === 0) {
    const j = JSON.stringify(params);
    const fileName = file instanceof File ? file.name.toLowerCase() : 'file';
    if (file || inParts) return { url, method: 'POST', body: formOf({ j }, file, fileName) };
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    return { url, method: 'POST', headers, body: new URLSearchParams({ j }).toString() };
  }
  const { token, ...paramsWithoutToken } = params;
  const headers = { Authorization: String(token ?? '') };
  if (method === 'GET') return { url: withQuery(url, paramsWithoutToken), method, headers, redirect: 'error' };
  if (file) {
    const binaryFile = file.slice(0, file.size, 'application/octet-stream');
    return { url, method, headers, body: formOf(params, binaryFile, 'file.bin') };
  }
  const body = JSON.stringify(url.endsWith(apiKeysPath) ? paramsWithoutToken : params);
  return { url, method, headers: { ...headers, 'Content-Type': 'application/json' }, body };
}

function formOf(fields: JsonMap, file: Blob | undefined, fileName: string): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields))
    form.append(name, typeof value === 'string' ? value : JSON.stringify(value));
  if (file) form.append('file', file, fileName);
  return form;
}
