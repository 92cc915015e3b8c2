import type { JsonMap } from '../json/json';
import { logLine } from '../log/logLine';
import type { OperationLog } from '../log/operationLog';
import { answerExcerpt, callTitle, failureContent, paramsText } from './callTexts';
import { apiErrorCode, failureCode, failureName } from './errors';
import type { Answer, AnswerHead, Exchange } from './transport';

/** Records one request in the operation log and the debug console. */
export class RequestRecord {
  private readonly session: number;
  private readonly startedAt = performance.now();
  private answerHead?: AnswerHead;

  constructor(
    private readonly operations: OperationLog,
    private readonly exchange: Exchange,
    private readonly id: string,
  ) {
    this.session = operations.session;
    this.record('requestStarted');
  }

  setAnswerHead(head: AnswerHead) {
    this.answerHead = head;
  }

  succeed({ bytes }: Answer, result: object) {
    this.record('requestFinished', { api_code: apiErrorCode(result as JsonMap) });
    this.log(`↓ ${answerExcerpt(bytes, this.exchange)}`);
  }

  fail(failure: unknown) {
    this.record('requestFailed', { api_code: failureCode(failure), cause: failureName(failure) }, 'error');
    this.log(`✗ ${failureContent(failure, this.exchange)}`);
  }

  private record(event: string, outcome: { api_code?: number; cause?: string } = {}, level: 'info' | 'error' = 'info') {
    const { method, url } = this.exchange;
    const details = {
      operation_id: this.id,
      method,
      path: url,
      server: new URL(url).hostname,
      status: this.answerHead?.status,
      request_id: this.answerHead?.requestId,
      duration_ms: Math.round(performance.now() - this.startedAt),
      ...outcome,
    };
    this.operations.record('http', event, details, { level, session: this.session });
  }

  private log(outcome: string) {
    logLine(`${callTitle(this.exchange)}\n  ↑ ${paramsText(this.exchange)}\n  ${outcome}`);
  }
}
