import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { translate } from '../texts/translate';
import type { ObjectRecord } from './records/objectRecord';

/** What the old cabinet shares: an object, or a project with all that lies in it. */
export type AccessTarget =
  | ObjectRecord
  | { readonly projectId: number; readonly isOwn: boolean; readonly objects: readonly ObjectRecord[] };

/** What a record says of an object that someone else shares with the user. */
const receivedStatus = 2;

/** Only what is the user's own can be given on or taken back. */
export const isOwnTarget = (target: AccessTarget): boolean =>
  'projectId' in target ? target.isOwn : target.shareStatus !== receivedStatus;

/** Someone whom an account of the old cabinet trusts. */
export interface TrustedUser {
  id: number;
  /** Surname, name and patronymic, as far as they are known. */
  fullName: string;
  /** What the user calls them. */
  alias: string;
  email: string;
  /** In the list of an object's or project's users, their rights as letters. */
  security: string;
}

/** Undefined for someone without an id, whom no request could name. */
export function readTrustedUser(json: Json): TrustedUser | undefined {
  const id = readJsonPath(['id_user'], json, 'integer') ?? readJsonPath(['id'], json, 'integer');
  if (!isJsonMap(json) || id === undefined) return undefined;
  const textAt = (key: string) => readJsonPath([key], json, 'text') ?? '';
  const names = ['surname', 'name', 'patronymic'].map((key) => textAt(key).trim());
  return {
    id,
    fullName: names.filter(Boolean).join(' '),
    alias: textAt('alias'),
    email: textAt('email'),
    security: textAt('security'),
  };
}

const accessTexts: Readonly<Record<string, string>> = {
  r: 'Read access',
  '100': 'Read access',
  'r--': 'Read access',
  w: 'Write access',
  x: 'Full access',
  '111': 'Full access',
  '--x': 'Full access',
};

/** What someone's rights mean; empty for "rwx", which a project gives to all its users. */
export function accessText(letters: string): string {
  const key = Object.hasOwn(accessTexts, letters) ? accessTexts[letters] : undefined;
  return key ? translate(key) : '';
}
