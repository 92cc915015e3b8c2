import type { Cloud } from './cloud';

export const isEmail = (email: unknown): email is string =>
  typeof email === 'string' && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email);

export const isGoodPassword = (password: unknown): password is string =>
  typeof password === 'string' && /^[\x21-\x7e]{8,25}$/.test(password);

/** Sends an e-mail with a code to give back. */
export function mailCode(cloud: Cloud, to: string, about: Cloud['mails'][number]['about']): string {
  const code = String(100_000 + Math.floor(900_000 * Math.random()));
  cloud.mails.push({ to, about, code });
  return code;
}
