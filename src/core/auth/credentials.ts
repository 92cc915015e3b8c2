import { parseUrl } from '../../platform/parseUrl';
import { rethrowAsDoubt } from '../api/errors';
import { translate } from '../texts/translate';

export interface Credentials {
  email: string;
  password: string;
}

/** Whether a text begins with an e-mail address; registration and recovery check no more than that. */
export function beginsWithEmail(text: string): boolean {
  return /^[a-zA-Z0-9.!#$%&'*+-/=?^_`{|}~]+@[-a-zA-Z0-9._]+\.[a-zA-Z]+/.test(text);
}

/** Whether a text is an e-mail address and nothing else, as required for changing the address. */
export function isEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim());
}

export const longestPassword = 25;

/** Whether a text can be a new password. */
export function isGoodPassword(text: string): boolean {
  return text.length >= 8 && text.length <= longestPassword && fitsPassword(text);
}

/** Whether a text has only Latin letters, digits and the signs that are allowed in a password. */
export function fitsPassword(text: string): boolean {
  return /^[\w#$%&()*+,\-./:;<=>?@[\]^{|}~]*$/.test(text);
}

/** For requests that set a password. If only the answer got lost, a second try is refused: the password has changed. */
export function rethrowAsPasswordDoubt(failure: unknown): never {
  return rethrowAsDoubt(failure, translate('password.doubt'));
}

/** Reads the confirmation code from typed text or a pasted link. */
export function codeIn(text: string): string {
  const typed = text.trim();
  const url = /^https?:\/\//i.test(typed) ? parseUrl(typed) : undefined;
  if (!url) return typed;
  const { searchParams } = url;
  return searchParams.get('code') ?? [...searchParams.values()][0] ?? '';
}
