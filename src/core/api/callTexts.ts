import type { JsonMap } from '../json/json';
import { maskSecrets } from '../log/mask';
import { failureDetails } from './errors';

/** A request as logs, notices and statistics describe it. The functions below mask its secrets. */
export interface CallName {
  method: string;
  path: string;
  params?: JsonMap;
  /** Masks all values in the request's body, and keys in the answer. */
  secret?: boolean;
}

/** Without the query if the call is secret, since it can hold a code. */
export function callTitle({ method, path, secret }: CallName): string {
  return `[${method}] ${secret ? path.replace(/\?.*/, '') : path}`;
}

export function paramsText({ params = {}, secret }: CallName): string {
  return JSON.stringify(maskSecrets(params, secret ? 'body' : undefined));
}

/** The answer behind a failure, or the failure's own message. */
export function failureContent(failure: unknown, { secret }: CallName): string {
  const details = failureDetails(failure);
  return details ? JSON.stringify(maskSecrets(details, secret ? 'answer' : undefined)) : maskSecrets(String(failure));
}

/** The beginning of an answer. Logging whole answers would cost more than decoding them. */
export function answerExcerpt(bytes: Uint8Array, { secret }: CallName): string {
  const text = new TextDecoder().decode(bytes.subarray(0, 1000));
  return maskSecrets(text, secret ? 'answer' : undefined) || '(пустой ответ)';
}
