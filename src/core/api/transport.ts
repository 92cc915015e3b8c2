import type { Http, HttpRequest } from '../../platform/http';
import type { OperationLog } from '../log/operationLog';
import { StaleAnswer } from '../turns';
import type { Access } from './access';
import type { CallName } from './callTexts';
import { ConnectionFailure, TimeoutFailure } from './errors';
import { RequestRecord } from './requestRecord';
import { checkAccountRoute } from './servers';

export interface Exchange extends CallName, HttpRequest {
  /** Whether the answer is stale after a change of account, token or server. */
  isOfAccount: boolean;
  /** The time limit for the whole answer in milliseconds; 30 s by default. */
  timeout?: number;
  /** Links the log records of one user action, such as a command and its request. */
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

/** Sends every request to the cloud except the event streams. Never sends one twice. */
export class Transport {
  constructor(
    private readonly http: Http,
    private readonly access: Access,
    private readonly operations: OperationLog,
  ) {}

  /** Sends a request. `read` turns the whole answer into a result or a failure. */
  async exchange<T extends object>(exchange: Exchange, read: (answer: Answer) => T): Promise<T> {
    const record = new RequestRecord(this.operations, exchange, exchange.operationId ?? this.operations.newId());
    try {
      checkAccountRoute(exchange.method, exchange.url);
      const pendingAnswer = this.receive(exchange, record);
      const answer = await (exchange.isOfAccount ? this.access.whileInForce(pendingAnswer) : pendingAnswer);
      const result = read(answer);
      record.succeed(answer, result);
      return result;
    } catch (failure) {
      record.fail(failure);
      throw failure;
    }
  }

  /** Ends with the time limit or the caller's signal at the latest, even if the connection hangs. */
  private async receive({ signal, timeout = 30_000, ...exchange }: Exchange, record: RequestRecord): Promise<Answer> {
    const abortController = new AbortController();
    const abortion = new Promise<never>((_, reject) => {
      abortController.signal.addEventListener('abort', () => reject(abortController.signal.reason));
    });
    const giveUp = () => abortController.abort(new StaleAnswer());
    const timer = setTimeout(() => abortController.abort(new TimeoutFailure(timeout)), timeout);
    signal?.addEventListener('abort', giveUp);
    if (signal?.aborted) giveUp();
    try {
      return await Promise.race([abortion, this.send({ ...exchange, signal: abortController.signal }, record)]);
    } finally {
      clearTimeout(timer);
      signal?.removeEventListener('abort', giveUp);
      // An abandoned request would keep its connection open.
      abortController.abort();
    }
  }

  private async send(request: HttpRequest, record: RequestRecord): Promise<Answer> {
    const { url, method, headers, body, signal } = request;
    try {
      // A redirect would take the password to another address.
      const redirect = method === 'GET' ? request.redirect : 'error';
      const response = await this.http({ url, method, headers, body, signal, redirect });
      const head = { status: response.status, headers: response.headers, requestId: requestIdOf(response.headers) };
      record.setAnswerHead(head);
      return { ...head, bytes: new Uint8Array(await new Response(response.body).arrayBuffer()) };
    } catch (error) {
      throw new ConnectionFailure(error);
    }
  }
}

/** The cloud's id of a request, by which support finds it. */
export function requestIdOf(headers: Headers): string | undefined {
  const id = headers.get('x-request-id') ?? '';
  return /^[\w.:-]{1,128}$/.test(id) ? id : undefined;
}
