import { isJsonMap, type Json } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import type { ObjectRecord } from './records/objectRecord';

/** What can be shared in the old cabinet: an object, or a project with all its objects. */
export type AccessTarget =
  | ObjectRecord
  | { readonly projectId: number; readonly isOwn: boolean; readonly objects: readonly ObjectRecord[] };

/** The share status of an object that its owner shares with the user. */
const receivedStatus = 2;

/** Only the owner can share something or revoke access. */
export const isOwnTarget = (target: AccessTarget): boolean =>
  'projectId' in target ? target.isOwn : target.shareStatus !== receivedStatus;

/** A person to whom an account of the old cabinet gives access. */
export interface TrustedUser {
  id: number;
  /** The known ones of surname, name and patronymic. */
  fullName: string;
  /** The user's own name for the person. */
  alias: string;
  email: string;
  /** Rights as letters; filled only in the list of an object's or project's users. */
  security: string;
}

/** Parses a person. Undefined without an id, since requests need it. */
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

/** Describes rights given as letters. Empty for "rwx", which every user of a project has. */
export function accessText(letters: string): string {
  const key = Object.hasOwn(accessTexts, letters) ? accessTexts[letters] : undefined;
  return key ? translate(key) : '';
}
