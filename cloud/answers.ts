import type { Json, JsonMap } from '../src/core/json/json';

/** The JSON answer of a handler; a `Map` keeps the order of number-like keys, which objects don't. */
export type Answer = null | undefined | boolean | number | string | Answer[] | AnswerMap | Map<string | number, Answer>;
export interface AnswerMap {
  [key: string]: Answer;
}

export function toJsonText(value: Answer): string {
  if (Array.isArray(value)) return `[${value.map(toJsonText).join()}]`;
  if (typeof value !== 'object' || value === null) return JSON.stringify(value ?? null);
  const members = value instanceof Map ? [...value] : Object.entries(value);
  const written = members.filter(([, member]) => member !== undefined);
  return `{${written.map(([key, member]) => `${JSON.stringify(String(key))}:${toJsonText(member)}`).join()}}`;
}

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
    return [1001, 5010, malformed].includes(Number(code));
  }
}

const messages: Record<number, string> = {
  1001: 'Invalid request parameters',
  1002: 'Insufficient permissions',
  2001: 'Invalid email',
  2003: 'Password does not meet the requirements',
  2006: 'Email change was not started',
  2009: 'This address is your current one or is already taken',
  3001: 'Wrong password',
  3002: 'Confirmation code is invalid',
  3004: 'Wrong login or password',
  3005: 'User not found',
  3007: 'Confirmation key is invalid',
  3009: 'Invalid token',
  3010: 'Account is not confirmed',
  5003: 'Failed to connect to the devices service',
  5008: 'Unknown command code',
  5011: 'Object not found',
  5021: 'Invalid hash',
  5022: 'The system is offline',
  5023: 'The system is synchronizing',
  6001: 'Too many workspaces',
  6002: 'The place is taken',
  6006: 'Workspace not found',
  6007: 'Invalid widget size',
};
const statuses: Record<number, number> = { 1002: 403, 3002: 410, 3009: 401, 5011: 404 };

/** An error answer of the new cabinet or the admin service. */
export const refuse = (code: number, status = statuses[code] ?? 400) =>
  new Refusal({ success: false, error: code, message: messages[code] ?? `Error ${code}` }, status);

/** Error codes of the old cabinet. */
export const notFound = 5000010012;
export const malformed = 5000010013;

/** An error answer of the old cabinet. */
export const refuseOld = (code: number, parameters: JsonMap = {}) =>
  new Refusal({ success: false, exceptions: [{ code, parameters }] }, 200);

export const foundOrRefused = <T>(found: T | undefined, code: number): T => {
  if (found === undefined) throw refuse(code);
  return found;
};

export function idsIn(value: Json | undefined): number[] {
  if (!Array.isArray(value) || value.length > 1000 || !value.every((id) => Number.isInteger(id))) throw refuse(1001);
  return value as number[];
}

/** Refuses a request of the new cabinet that has any other parameters. */
export function checkNames(params: JsonMap, ...names: string[]) {
  if (Object.keys(params).some((name) => !names.includes(name))) throw refuse(1001);
}

/** One page of a list, with its number and the number of pages. */
export function pageOf<T>(items: T[], params: JsonMap, usualSize = 25): { shown: T[]; pagination: AnswerMap } {
  const size = Number(params.per_page ?? usualSize);
  const page = Number(params.page ?? 1);
  return {
    shown: items.slice((page - 1) * size, page * size),
    pagination: { pages: { current: page, quantity: Math.max(1, Math.ceil(items.length / size)) } },
  };
}
