import { parseUrl } from '../../platform/parseUrl';

export interface Credentials {
  email: string;
  password: string;
}

/** Whether a text begins with an e-mail address: all that registration and recovery ask for. */
export function beginsWithEmail(text: string): boolean {
  return /^[a-zA-Z0-9.!#$%&'*+-/=?^_`{|}~]+@[-a-zA-Z0-9._]+\.[a-zA-Z]+/.test(text);
}

/** Whether a text is an e-mail address and nothing else, as a change of the address needs it. */
export function isEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim());
}

export const longestPassword = 25;

/** Whether an account may get this password. */
export function isGoodPassword(text: string): boolean {
  return text.length >= 8 && text.length <= longestPassword && fitsPassword(text);
}

/** Whether it is all Latin letters, digits and the signs that a password may hold. */
export function fitsPassword(text: string): boolean {
  return /^[\w#$%&()*+,\-./:;<=>?@[\]^{|}~]*$/.test(text);
}

/** The confirmation code that was typed, or that stands in a pasted link. */
export function codeIn(text: string): string {
  const typed = text.trim();
  const url = /^https?:\/\//i.test(typed) ? parseUrl(typed) : undefined;
  if (!url) return typed;
  const { searchParams } = url;
  return searchParams.get('code') ?? [...searchParams.values()][0] ?? '';
}
