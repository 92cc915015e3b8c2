import type { Json, JsonMap } from '../src/core/json/json';
import { errorText } from './catalog';
import { errorOf, type ErrorName, errors, oldErrorCodes, type OldErrorName } from './errors';

/** The JSON answer of a handler; a `Map` keeps the order of number-like keys, which objects don't. */
export type Answer = null | undefined | boolean | number | string | Answer[] | AnswerMap | Map<string | number, Answer>;
export interface AnswerMap {
  [key: string]: Answer;
}

export function toJsonText(value: Answer): string {
  if (Array.isArray(value)) return `[${value.map(toJsonText).join()}]`;
  if (typeof value !== 'object' || value === null) return JSON.stringify(value ?? null);
  const members = value instanceof Map ? [...value] : Object.entries(value);
  const definedMembers = members.filter(([, member]) => member !== undefined);
  return `{${definedMembers.map(([key, member]) => `${JSON.stringify(String(key))}:${toJsonText(member)}`).join()}}`;
}

const appFaults: readonly number[] = [errors.invalidParameters.code, errors.invalidData.code, oldErrorCodes.malformed];

/** An error answer, returned or thrown by a handler. */
export class Refusal extends Error {
  constructor(
    readonly body: JsonMap,
    readonly status: number,
  ) {
    super(JSON.stringify(body));
  }

  /** Whether the request had wrong parameters, a fault of the app. */
  get isAppFault(): boolean {
    const [exception] = Array.isArray(this.body.exceptions) ? this.body.exceptions : [];
    const code = this.body.error ?? (exception as JsonMap | undefined)?.code;
    return appFaults.includes(Number(code));
  }
}

/** An error answer of the new cabinet or the admin service. */
export function refuse(error: ErrorName | number, status?: number): Refusal {
  const { code, status: usualStatus = 400 } = errorOf(error);
  return new Refusal({ success: false, error: code, message: errorText(code) }, status ?? usualStatus);
}

/** An error answer of the old cabinet. */
export function refuseOld(error: OldErrorName | number, parameters: JsonMap = {}): Refusal {
  const code = typeof error === 'string' ? oldErrorCodes[error] : error;
  return new Refusal({ success: false, exceptions: [{ code, parameters }] }, 200);
}

/** Returns the value, or refuses the request if there is none. */
export function requireFound<T>(value: T | undefined, error: ErrorName): T {
  if (value === undefined) throw refuse(error);
  return value;
}

export function idsIn(value: Json | undefined): number[] {
  if (!Array.isArray(value) || value.length > 1000 || !value.every((id) => Number.isInteger(id)))
    throw refuse('invalidParameters');
  return value as number[];
}

/** Refuses a request of the new cabinet that has any other parameters. */
export function allowOnly(params: JsonMap, ...allowedNames: string[]) {
  if (Object.keys(params).some((name) => !allowedNames.includes(name))) throw refuse('invalidParameters');
}

/** One page of a list, with its number and the number of pages. */
export function pageOf<T>(items: T[], params: JsonMap, defaultSize = 25): { pageItems: T[]; pagination: AnswerMap } {
  const size = Number(params.per_page ?? defaultSize);
  const page = Number(params.page ?? 1);
  return {
    pageItems: items.slice((page - 1) * size, page * size),
    pagination: { pages: { current: page, quantity: Math.max(1, Math.ceil(items.length / size)) } },
  };
}
