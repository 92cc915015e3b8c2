import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { NoAnswer } from '../loading';

const sessionEnded = 5000010001;
export const emailUnconfirmed = 5000010011;
export const accountMoved = 5000010118;
export const unknownUser = 3005;
/** The new cabinet's short codes for an object that was deleted or never existed. */
export const notFound = 5011;
const unknownDevice = 5001;
const unknownProject = 6005;

/** A failure read from an answer of the cloud, kept as `details`. */
export abstract class AnswerFailure extends Error {
  constructor(readonly details: JsonMap) {
    super(typeof details.message === 'string' && details.message ? details.message : 'success != true');
  }
}

/** The cloud refused the request. */
export class ServerFailure extends AnswerFailure {
  override readonly name: string = 'ServerFailure';
}

/** The user lacks the right to do this. */
export class RightsFailure extends ServerFailure {
  override readonly name = 'RightsFailure';
}

/** A gateway answered in the cloud's place. */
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
  /** Whether the cloud has just sent a confirmation e-mail. */
  readonly mailSent = this.details.mail === true;
}

/** The account has moved to the new cabinet. */
export class AccountMovedFailure extends AnswerFailure {
  override readonly name = 'AccountMovedFailure';
}

/** No complete answer in time; the cloud may have carried out the request anyway. */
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

/** The request or its answer got lost while the connection was down. */
export class SwallowedRequest extends Error {
  override readonly name = 'SwallowedRequest';
}

/** Malformed data, such as the login page of a Wi-Fi network in place of an answer, or an invalid address. */
export class FormatFailure extends Error {
  override readonly name = 'FormatFailure';
}

/** The call isn't possible in the current state; nothing was sent. */
export class StateFailure extends Error {
  override readonly name = 'StateFailure';
}

/** It is unknown whether the cloud has made the change: trying again could make it twice, or be refused. */
export class DoubtFailure extends Error {
  override readonly name = 'DoubtFailure';
  constructor(
    message: string,
    /** The text for the user, if the change can't be seen in a list. */
    readonly hint?: string,
  ) {
    super(message);
  }
}

/** For requests that create something, or that can't be repeated: a missing answer becomes a `DoubtFailure`. */
export function rethrowAsDoubt(failure: unknown, hint?: string): never {
  if (failure instanceof NoAnswer || failure instanceof GatewayFailure) throw new DoubtFailure(failure.message, hint);
  throw failure;
}

/** The short error code of an answer. */
export function apiErrorCode(answer: JsonMap): number | undefined {
  const code = answer.error ?? (answer.code === 200 ? undefined : answer.code);
  return typeof code === 'number' ? Math.trunc(code) : undefined;
}

/** The ten-digit error codes of an answer; anything but a whole number is skipped. */
export function errorCodes(answer: JsonMap): number[] {
  const { exceptions, fields_exceptions: fields } = answer;
  const ownCodes = Array.isArray(exceptions) ? exceptions.map(codeOf) : [];
  const fieldCodes = isJsonMap(fields) ? Object.values(fields).flatMap(codesOfField) : [];
  return [...ownCodes, ...fieldCodes]
    .map((code) => (typeof code === 'string' && code ? Number(code) : code))
    .filter(isWhole);
}

/** A form field has a list of exceptions, or a map of codes. */
function codesOfField(field: Json): (Json | undefined)[] {
  if (Array.isArray(field)) return field.map(codeOf);
  return isJsonMap(field) ? Object.values(field) : [];
}

function codeOf(entry: Json): Json | undefined {
  return isJsonMap(entry) ? entry.code : undefined;
}

function isWhole(value: unknown): value is number {
  return Number.isInteger(value);
}

/** True unless the answer reports a failure. */
export function isSuccessAnswer(answer: JsonMap): boolean {
  return readJsonPath(['success'], answer, 'boolean') !== false;
}

export function isFailedAnswer(answer: JsonMap): boolean {
  return !isSuccessAnswer(answer) || answer.exceptions != null || answer.fields_exceptions != null;
}

/** Creates the failure that fits a refused answer. */
export function classifyAnswer(answer: JsonMap): AnswerFailure {
  const codes = errorCodes(answer);
  if (codes.includes(accountMoved)) return new AccountMovedFailure(answer);
  if (answer.mail === true) return new ConfirmationPending(answer);
  if (isFailedAnswer(answer) && codes.includes(emailUnconfirmed)) return new ConfirmationPending(answer);
  if (isFailedAnswer(answer) && codes.includes(sessionEnded)) return new SessionFailure(answer);
  return new ServerFailure(answer);
}

const gatewayStatuses = [502, 503, 504];

/** Creates the failure for an HTTP status, with the answer's own details. */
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

/** Whether the cloud itself refused, and isn't just down or out of reach. */
export function isRefusal(failure: unknown): boolean {
  return (
    failure instanceof AnswerFailure &&
    !(failure instanceof GatewayFailure || Number(failure.details.http_status) >= 500)
  );
}

/** Whether the requested object doesn't exist: it was deleted, or is of another kind. */
export function isNotFound(failure: unknown): boolean {
  const code = failureCode(failure) ?? 0;
  return failureDetails(failure)?.http_status === 404 || [notFound, unknownDevice, unknownProject].includes(code);
}

/** The short error code of the answer that a failure was read from. */
export function failureCode(failure: unknown): number | undefined {
  return apiErrorCode(failureDetails(failure) ?? {});
}

/** Names a failure in logs, since its message can hold a secret. */
export function failureName(failure: unknown): string {
  return failure instanceof Error ? failure.name : typeof failure;
}
