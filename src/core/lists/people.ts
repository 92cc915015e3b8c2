import { computed, makeObservable } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { readJsonPath } from '../json/read';
import { contentOf, hasNextPage, QueriedList } from './queriedList';

const pageSize = 25;
const paths = { friends: 'access/friends', technicians: 'access/tech' };
const statusCodes = { incoming: 0, accepted: 1, rejected: 2, outgoing: 3 };

export type PeopleKind = keyof typeof paths;

export interface PeopleQuery {
  kind: PeopleKind;
  /** How things stand between the user and them. */
  status: keyof typeof statusCodes;
  /** By name; the cloud's own order when undefined. */
  order?: 'asc' | 'desc';
  text?: string;
}

export interface Person {
  id: number;
  name: string;
  /** What the user calls them. */
  alias: string;
  email: string;
  status: number | undefined;
  json: JsonMap;
}

/** The user's friends or technicians, page by page; they are read again when the user returns to the app. */
export class People extends QueriedList<PeopleQuery, Person> {
  constructor(newCabinet: Pick<NewCabinetClient, 'v3Call'>, query: PeopleQuery, foreground?: Foreground) {
    super(
      async ({ kind, status, order, text = '' }, { page }) => {
        const search = text.trim();
        const answer = await newCabinet.v3Call(paths[kind], 'GET', {
          statuses: statusCodes[status],
          page,
          per_page: pageSize,
          ...(search && { text: search }),
          ...(order && { order_by: 'name', order }),
        });
        const content = contentOf(answer);
        const found = valuesIn(content[kind]);
        const items = found.map((json) => readPerson(json, kind)).filter((person) => person !== undefined);
        return { items, hasMore: hasNextPage(content, page, found.length, pageSize) };
      },
      query,
      foreground,
    );
    makeObservable(this, { people: computed });
  }

  /** Each once: who comes on a later page again keeps the first place and takes the newer data. */
  get people(): readonly Person[] {
    return [...new Map(this.items.map((person) => [person.id, person])).values()];
  }
}

/** One of them as the cloud knows them now. */
export async function fetchPerson(
  newCabinet: Pick<NewCabinetClient, 'v3Call'>,
  kind: PeopleKind,
  id: number,
): Promise<Person> {
  const person = readPerson(contentOf(await newCabinet.v3Call(`${paths[kind]}/${id}`, 'GET')), kind);
  if (!person) throw new FormatFailure('A person without an id');
  return person;
}

/** Who may use an object, with the level that each has on it. */
export interface ObjectUsers {
  users: readonly ObjectUser[];
  owner: ObjectUser | undefined;
}

export interface ObjectUser {
  id: number;
  name: string;
  alias: string;
  email: string;
  permission: number;
}

export async function fetchObjectUsers(
  newCabinet: Pick<NewCabinetClient, 'v3Call'>,
  objectId: number,
): Promise<ObjectUsers> {
  const content = contentOf(await newCabinet.v3Call(`sharing/${objectId}/info`, 'GET'));
  const users = valuesIn(content.users).filter(isJsonMap).map(readUser);
  return { users, owner: isJsonMap(content.owner) ? readUser(content.owner) : undefined };
}

const valuesIn = (found: Json | undefined): Json[] =>
  Array.isArray(found) ? found : isJsonMap(found) ? entriesInOrder(found).map(([, value]) => value) : [];

const textIn = (json: JsonMap, ...keys: string[]) => {
  const found = keys.map((key) => readJsonPath([key], json, 'text')?.trim());
  return found.find(Boolean) ?? '';
};

/** Technicians go by their full names, friends by what they call themselves. */
function readPerson(json: Json, kind: PeopleKind): Person | undefined {
  const id = readJsonPath(['id'], json, 'integer') ?? readJsonPath(['id_user'], json, 'integer');
  if (!isJsonMap(json) || id === undefined) return undefined;
  const parts = [['surname', 'second_name'], ['first_name'], ['patronymic', 'middle_name']];
  const fullName = parts.map((keys) => textIn(json, ...keys)).filter(Boolean);
  const name = kind === 'technicians' ? fullName.join(' ') : textIn(json, 'name');
  const status = readJsonPath(['status'], json, 'integer');
  return { id, name, alias: textIn(json, 'alias'), email: textIn(json, 'email'), status, json };
}

const readUser = (json: JsonMap): ObjectUser => ({
  id: readJsonPath(['user_id'], json, 'integer') ?? readJsonPath(['id'], json, 'integer') ?? -1,
  name: textIn(json, 'name'),
  alias: textIn(json, 'alias'),
  email: textIn(json, 'email'),
  permission: readJsonPath(['permission'], json, 'integer') ?? 0,
});
