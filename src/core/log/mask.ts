import { isJsonMap, type Json } from '../json/json';

const maskedText = '•••';

// A "bypass" is no password. The last two are in links from e-mails.
const secretNames = String.raw`token|(?<!by)pass|psw|pwd|authorization|(?<![a-z])pin(?![a-z])|pin_?code|account_activation|verification`;

/** Matches `name: value` or `name=value` within a text. The quotes are escaped if JSON is nested in JSON. */
function pairsInText(names: string): RegExp {
  // A longer name would be scanned again from each "token" in it.
  const name = String.raw`(?:${names})[\w.-]{0,40}\\*["']?\s*[:=]\s*`;
  const quoted = String.raw`(\\*")(?:(?!(?<!\\)\2)[^])*`;
  return new RegExp(String.raw`(${name})(?:${quoted}|(?:Bearer\s+)?[^\s"&,;{}[\]]+)`, 'gi');
}

const defaultSecrets = { name: new RegExp(secretNames, 'i'), pairs: pairsInText(secretNames) };
const secretAndKeyNames = `${secretNames}|(?<!\\w)key(?!\\w)`;
const secretsAndKeys = { name: new RegExp(secretAndKeyNames, 'i'), pairs: pairsInText(secretAndKeyNames) };

/**
 * Masks every token, password and PIN in a value. For a secret call, it masks all texts and numbers in the request's
 * body, and also keys in the answer.
 */
export function maskSecrets<T extends Json>(value: T, secret?: 'body' | 'answer'): T;
export function maskSecrets(value: Json, secret?: 'body' | 'answer'): Json {
  const { name, pairs } = secret === 'answer' ? secretsAndKeys : defaultSecrets;
  const mask = (part: Json, isHidden: boolean): Json => {
    if (Array.isArray(part)) return part.map((item) => mask(item, isHidden));
    if (isJsonMap(part))
      return Object.fromEntries(
        Object.entries(part).map(([key, inner]) => [key, mask(inner, secret === 'body' || name.test(key))]),
      );
    if (typeof part === 'string' && !isHidden) return part.replace(pairs, `$1$2${maskedText}`);
    return isHidden && part !== null && typeof part !== 'boolean' ? maskedText : part;
  };
  return mask(value, secret === 'body');
}
