import type { Cabinet } from './accounts';
import type { Cloud, Mail } from './cloud';

export const isEmail = (email: unknown): email is string =>
  typeof email === 'string' && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);

export const isGoodPassword = (password: unknown): password is string =>
  typeof password === 'string' && /^[\x21-\x7e]{8,25}$/.test(password);

/** Sends an e-mail with a confirmation code, and returns the code. */
export function mailCode(cloud: Cloud, to: string, about: Mail['about'], cabinet?: Cabinet): string {
  const code = String(100_000 + Math.floor(900_000 * Math.random()));
  const mail = { to, about, code, cabinet };
  cloud.mails.push(mail);
  cloud.onMail?.(mail);
  return code;
}
