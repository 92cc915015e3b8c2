import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { NoAnswer } from '../loading';

const sessionEnded = 5000010001;
export const emailUnconfirmed = 5000010011;
export const accountMoved = 5000010118;
/** The short code of the new cabinet for what was deleted, or never was. */
export const notFound = 5011;

/** A failure read from an answer of the cloud, which it carries. */
export abstract class AnswerFailure extends Error {
  constructor(readonly details: JsonMap) {
    super(typeof details.message === 'string' && details.message ? details.message : 'success != true');
  }
}

/** The cloud refused. */
export class ServerFailure extends AnswerFailure {
  override readonly name: string = 'ServerFailure';
}

/** The user has no right to this. */
export class RightsFailure extends ServerFailure {
  override readonly name = 'RightsFailure';
}

/** Something on the way has answered in the cloud's place. */
export class GatewayFailure extends AnswerFailure {
  override readonly name = 'GatewayFailure';
}

/** The cloud no longer accepts the token. */
export class SessionFailure extends AnswerFailure {
  override readonly name = 'SessionFailure';
}

/** The account's e-mail isn't confirmed yet. */
export class ConfirmationPending extends AnswerFailure {
  override readonly name = 'ConfirmationPending';
  /** The cloud has just sent a confirmation e-mail. */
  readonly mailSent = this.details.mail === true;
}

/** The account lives in the new cabinet now. */
export class AccountMovedFailure extends AnswerFailure {
  override readonly name = 'AccountMovedFailure';
}

/** No complete answer in time; what was asked may have been done all the same. */
export class TimeoutFailure extends NoAnswer {
  override readonly name = 'TimeoutFailure';
  constructor(readonly limitMs: number) {
    super('No complete response');
  }
}

/** No connection, or it broke. */
export class ConnectionFailure extends NoAnswer {
  override readonly name = 'ConnectionFailure';
  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause });
    this.isLossOver = cause instanceof SwallowedRequest;
  }
}

/** The connection was lost for a while, and has taken the request or its answer with it. */
export class SwallowedRequest extends Error {
  override readonly name = 'SwallowedRequest';
}

/** Not what it should be: the login page of someone's Wi-Fi in place of an answer, half a text, a wrong address. */
export class FormatFailure extends Error {
  override readonly name = 'FormatFailure';
}

/** The call can't be made as things stand; nothing was sent. */
export class StateFailure extends Error {
  override readonly name = 'StateFailure';
}

/** No answer has told whether something new was made: it may be there, and whoever tries again would have two. */
export class DoubtFailure extends Error {
  override readonly name = 'DoubtFailure';
}

/** For the request that makes it. */
export function orDoubt(failure: unknown): never {
  if (failure instanceof NoAnswer || failure instanceof GatewayFailure) throw new DoubtFailure(failure.message);
  throw failure;
}

/** The short error code of an answer. */
export function apiErrorCode(answer: JsonMap): number | undefined {
  const code = answer.error ?? (answer.code === 200 ? undefined : answer.code);
  return typeof code === 'number' ? Math.trunc(code) : undefined;
}

/** The ten-digit error codes of an answer; what is no whole number is skipped. */
export function errorCodes(answer: JsonMap): number[] {
  const { exceptions, fields_exceptions: fields } = answer;
  const codes: (Json | undefined)[] = Array.isArray(exceptions) ? exceptions.map(codeOf) : [];
  for (const field of isJsonMap(fields) ? Object.values(fields) : [])
    codes.push(...(Array.isArray(field) ? field.map(codeOf) : isJsonMap(field) ? Object.values(field) : []));
  return codes.map((code) => (typeof code === 'string' && code ? Number(code) : code)).filter(isWhole);
}

function codeOf(entry: Json): Json | undefined {
  return isJsonMap(entry) ? entry.code : undefined;
}

function isWhole(value: unknown): value is number {
  return Number.isInteger(value);
}

/** False only when the answer says so. */
export function isSuccessAnswer(answer: JsonMap): boolean {
  return readJsonPath(['success'], answer, 'boolean') !== false;
}

export function isFailedAnswer(answer: JsonMap): boolean {
  return !isSuccessAnswer(answer) || answer.exceptions != null || answer.fields_exceptions != null;
}

/** Makes the right failure from a refused answer. */
export function classifyAnswer(answer: JsonMap): AnswerFailure {
  const codes = errorCodes(answer);
  if (codes.includes(accountMoved)) return new AccountMovedFailure(answer);
  if (answer.mail === true) return new ConfirmationPending(answer);
  if (isFailedAnswer(answer) && codes.includes(emailUnconfirmed)) return new ConfirmationPending(answer);
  if (isFailedAnswer(answer) && codes.includes(sessionEnded)) return new SessionFailure(answer);
  return new ServerFailure(answer);
}

const gatewayStatuses = [502, 503, 504];

/** The failure behind an HTTP status; the answer's own words are kept. */
export function httpStatusFailure(status: number, answer?: JsonMap, requestId?: string): AnswerFailure {
  const details: JsonMap = { ...(answer ?? { message: `HTTP ${status}` }), http_status: status };
  if (requestId) details.request_id = requestId;
  if (status === 401) return new SessionFailure(details);
  if (!answer && gatewayStatuses.includes(status)) return new GatewayFailure(details);
  return status === 403 ? new RightsFailure(details) : new ServerFailure(details);
}

/** The answer that a failure was read from. */
export function failureDetails(failure: unknown): JsonMap | undefined {
  return failure instanceof AnswerFailure ? failure.details : undefined;
}

/** Whether the cloud has said no. One that is down or out of reach says nothing. */
export function isRefusal(failure: unknown): boolean {
  return (
    failure instanceof AnswerFailure &&
    !(failure instanceof GatewayFailure || Number(failure.details.http_status) >= 500)
  );
}

/** Whether the cloud doesn't know what it was asked for: that was deleted, or is of another kind. */
export function isNotFound(failure: unknown): boolean {
  const code = failureCode(failure) ?? 0;
  return failureDetails(failure)?.http_status === 404 || [5001, notFound, 6005].includes(code);
}

/** The short error code of the answer that a failure was read from. */
export function failureCode(failure: unknown): number | undefined {
  return apiErrorCode(failureDetails(failure) ?? {});
}

/** What logs tell of a failure whose text can hold a secret. */
export function failureName(failure: unknown): string {
  return failure instanceof Error ? failure.name : typeof failure;
}
