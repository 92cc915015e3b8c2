import type { JsonMap } from '../json/json';
import { maskSecrets } from '../log/mask';
import { failureDetails } from './errors';

/** What a call may tell the log, the user and the statistics about itself: all but its secrets. */
export interface CallName {
  method: string;
  path: string;
  params?: JsonMap;
  /** None of the texts that it sends is told, nor the keys that it gets. */
  secret?: boolean;
}

/** Of a secret call the path without its query, which can hold a code too. */
export function callTitle({ method, path, secret }: CallName): string {
  return `[${method}] ${secret ? path.replace(/\?.*/, '') : path}`;
}

export function paramsText({ params = {}, secret }: CallName): string {
  return JSON.stringify(maskSecrets(params, secret ? 'body' : undefined));
}

/** The answer behind a failure, else the failure's own words. */
export function failureWords(failure: unknown, { secret }: CallName): string {
  const details = failureDetails(failure);
  return details ? JSON.stringify(maskSecrets(details, secret ? 'answer' : undefined)) : maskSecrets(String(failure));
}

/** The beginning of an answer: whole ones would cost more than their decoding. */
export function beginningOf(bytes: Uint8Array, { secret }: CallName): string {
  const text = new TextDecoder().decode(bytes.subarray(0, 1000));
  return maskSecrets(text, secret ? 'answer' : undefined) || '(пустой ответ)';
}
