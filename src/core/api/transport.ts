import type { Http, HttpRequest } from '../../platform/http';
import type { OperationLog } from '../log/operationLog';
import { StaleAnswer } from '../turns';
import type { Access } from './access';
import type { CallName } from './callTexts';
import { ConnectionFailure, TimeoutFailure } from './errors';
import { RequestRecord } from './requestRecord';
import { checkAccountRoute } from './servers';

export interface Exchange extends CallName, HttpRequest {
  /** It concerns the account in force: after another sign-in, token or server its answer comes too late. */
  isOfAccount: boolean;
  /** For the whole answer, in milliseconds; 30 s unless given. */
  timeout?: number;
  /** Joins the records of one deed of the user, such as a command and its request. */
  operationId?: string;
}

export interface AnswerHead {
  status: number;
  headers: Headers;
  requestId?: string;
}

export interface Answer extends AnswerHead {
  bytes: Uint8Array<ArrayBuffer>;
}

/** Sends every request to the cloud, save the event streams. Nothing is ever sent twice. */
export class Transport {
  constructor(
    private readonly http: Http,
    private readonly access: Access,
    private readonly operations: OperationLog,
  ) {}

  /** One request and its whole answer, which `read` turns into a result or a failure. */
  async exchange<T extends object>(exchange: Exchange, read: (answer: Answer) => T): Promise<T> {
    const record = new RequestRecord(this.operations, exchange, exchange.operationId ?? this.operations.newId());
    try {
      checkAccountRoute(exchange.method, exchange.url);
      const asked = this.receive(exchange, record);
      const answer = await (exchange.isOfAccount ? this.access.whileInForce(asked) : asked);
      const result = read(answer);
      record.succeed(answer, result);
      return result;
    } catch (failure) {
      record.fail(failure);
      throw failure;
    }
  }

  /** Ends at the latest with the time limit or the caller's signal, whatever the connection does. */
  private async receive({ signal, timeout = 30_000, ...exchange }: Exchange, record: RequestRecord): Promise<Answer> {
    const stop = new AbortController();
    const stopped = new Promise<never>((_, reject) => {
      stop.signal.addEventListener('abort', () => reject(stop.signal.reason));
    });
    const giveUp = () => stop.abort(new StaleAnswer());
    const timer = setTimeout(() => stop.abort(new TimeoutFailure(timeout)), timeout);
    signal?.addEventListener('abort', giveUp);
    if (signal?.aborted) giveUp();
    try {
      return await Promise.race([stopped, this.send({ ...exchange, signal: stop.signal }, record)]);
    } finally {
      clearTimeout(timer);
      signal?.removeEventListener('abort', giveUp);
      // One that was given up would hold its connection on.
      stop.abort();
    }
  }

  private async send(request: HttpRequest, record: RequestRecord): Promise<Answer> {
    const { url, method, headers, body, signal } = request;
    try {
      // Whoever is led elsewhere would take the password along.
      const redirect = method === 'GET' ? request.redirect : 'error';
      const response = await this.http({ url, method, headers, body, signal, redirect });
      const head = { status: response.status, headers: response.headers, requestId: requestIdOf(response.headers) };
      record.answerBegins(head);
      return { ...head, bytes: new Uint8Array(await new Response(response.body).arrayBuffer()) };
    } catch (error) {
      throw new ConnectionFailure(error);
    }
  }
}

/** The cloud's name for a request, by which support finds it. */
export function requestIdOf(headers: Headers): string | undefined {
  const id = headers.get('x-request-id') ?? '';
  return /^[\w.:-]{1,128}$/.test(id) ? id : undefined;
}
