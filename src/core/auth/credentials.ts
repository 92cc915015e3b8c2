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

/** Whether an account may get this password: 8 to 25 Latin letters, digits and signs. */
export function isGoodPassword(text: string): boolean {
  return /^[\w#$%&()*+,\-./:;<=>?@[\]^{|}~]{8,25}$/.test(text);
}

/** The confirmation code that was typed, or that stands in a pasted link. */
export function codeIn(text: string): string {
  const typed = text.trim();
  if (!/^https?:\/\//i.test(typed) || !URL.canParse(typed)) return typed;
  const { searchParams } = new URL(typed);
  return searchParams.get('code') ?? [...searchParams.values()][0] ?? '';
}
