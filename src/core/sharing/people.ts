import { computed, makeObservable } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { definedMembers } from '../json/definedMembers';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder } from '../json/order';
import { readJsonPath, valueIn } from '../json/read';
import type { Page, PageStart } from '../lists/pagedList';
import { contentOf, hasNextPage, QueriedList } from '../lists/queriedList';
import { peoplePaths, statusCodes } from '../model/peoplePaths';

const pageSize = 25;

export type PeopleKind = keyof typeof peoplePaths;
/** The state of the request between the user and another person. */
export type PeopleStatus = keyof typeof statusCodes;

export interface PeopleQuery {
  kind: PeopleKind;
  status: PeopleStatus;
  /** The order by name; undefined leaves the cloud's own order. */
  order?: 'asc' | 'desc';
  text?: string;
}

export interface Person {
  /** The id of the relation to the user. */
  id: number;
  /** The id of the person's account, used in grants. */
  userId: number;
  name: string;
  /** The user's own name for the person. */
  alias: string;
  email: string;
  phone: string;
  /** Sent with the person's request. */
  message: string;
  description: string;
  /** A technician's description of their own work. */
  profile: string;
  /** Whether this technician is the user. */
  isOwnAccount: boolean;
  status: number | undefined;
  json: JsonMap;
}

/** The user's friends or technicians, page by page; reloaded when the user returns to the app. */
export class People extends QueriedList<PeopleQuery, Person> {
  constructor(
    private readonly newCabinet: Pick<NewCabinetClient, 'v3Call'>,
    query: PeopleQuery,
    foreground?: Foreground,
  ) {
    super(query, foreground);
    makeObservable(this, { people: computed });
  }

  /** The people without duplicates: a person who is on two pages keeps the first place, with the newer data. */
  get people(): readonly Person[] {
    return [...new Map(this.items.map((person) => [person.id, person])).values()];
  }

  protected async fetch({ page }: PageStart): Promise<Page<Person>> {
    const { kind, status, order, text = '' } = this.query;
    const params = definedMembers({
      statuses: statusCodes[status],
      page,
      per_page: pageSize,
      text: text.trim() || undefined,
      order_by: order && 'name',
      order,
    });
    const content = checkedContent(await this.newCabinet.v3Call(peoplePaths[kind], 'GET', params));
    const records = valuesIn(content[kind]);
    const items = records.map((json) => readPerson(json, kind)).filter((person) => person !== undefined);
    return { items, hasMore: hasNextPage(content, page, records.length, pageSize) };
  }
}

/** Fetches the current data of one person. */
export async function fetchPerson(
  newCabinet: Pick<NewCabinetClient, 'v3Call'>,
  kind: PeopleKind,
  id: number,
): Promise<Person> {
  const person = readPerson(contentOf(await newCabinet.v3Call(`${peoplePaths[kind]}/${id}`, 'GET')), kind);
  if (!person) throw new FormatFailure('A person without an id');
  return person;
}

/** An object's owner, and the users with access to it. */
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
  const content = checkedContent(await newCabinet.v3Call(`sharing/${objectId}/info`, 'GET'));
  return { users: readUsers(content.users), owner: isJsonMap(content.owner) ? readUser(content.owner) : undefined };
}

export const readFriends = (answer: JsonMap): ObjectUser[] => readUsers(contentOf(answer).friends);

/** Rejects unreadable content, which would look like an empty list. Some servers send an empty map as a list. */
function checkedContent(answer: JsonMap): JsonMap {
  const { content = {} } = answer;
  if (!isJsonMap(content) && !(Array.isArray(content) && !content.length))
    throw new FormatFailure('The content is no object');
  return contentOf(answer);
}

/** Leaves out users without an id: no grant could name them. */
const readUsers = (users: Json | undefined): ObjectUser[] =>
  valuesIn(users)
    .filter(isJsonMap)
    .map(readUser)
    .filter(({ id }) => id >= 0);

/** The name by which a person is shown: the user's own name for them, otherwise theirs. */
export const displayName = ({ alias, name, email, id }: Pick<Person, 'alias' | 'name' | 'email' | 'id'>): string =>
  alias.trim() || name.trim() || email || `#${id}`;

export const personContacts = ({ email, phone }: Person): string =>
  [email, phoneText(phone)].filter(Boolean).join(' · ');

/** Adds the leading plus, which the cloud often leaves out. */
export const phoneText = (phone: string): string => phone && `+${phone.replace(/^\+/, '')}`;

const valuesIn = (json: Json | undefined): Json[] =>
  Array.isArray(json) ? json : isJsonMap(json) ? entriesInOrder(json).map(([, value]) => value) : [];

const textIn = (json: JsonMap, ...keys: string[]) => {
  const values = keys.map((key) => valueIn(json, key));
  const texts = values.map((value) =>
    typeof value === 'string' || typeof value === 'number' ? `${value}`.trim() : '',
  );
  return texts.find(Boolean) ?? '';
};

/** Technicians are shown by their full names, friends by the names that they have chosen. */
function readPerson(json: Json, kind: PeopleKind): Person | undefined {
  const id = readJsonPath(['id'], json, 'integer') ?? readJsonPath(['id_user'], json, 'integer');
  if (!isJsonMap(json) || id === undefined) return undefined;
  const parts = [['surname', 'second_name'], ['first_name'], ['patronymic', 'middle_name']];
  const fullName = parts.map((keys) => textIn(json, ...keys)).filter(Boolean);
  const name = kind === 'technicians' ? fullName.join(' ') : textIn(json, 'name');
  return {
    id,
    userId: readJsonPath(['user_id'], json, 'integer') ?? id,
    name,
    alias: textIn(json, 'alias'),
    email: textIn(json, 'email'),
    phone: textIn(json, 'phone'),
    message: textIn(json, 'message'),
    description: textIn(json, 'description'),
    profile: textIn(json, 'technician_description'),
    isOwnAccount: kind === 'technicians' && json.is_own_account === true,
    status: readJsonPath(['status'], json, 'integer'),
    json,
  };
}

const readUser = (json: JsonMap): ObjectUser => ({
  id: readJsonPath(['user_id'], json, 'integer') ?? readJsonPath(['id'], json, 'integer') ?? -1,
  name: textIn(json, 'name'),
  alias: textIn(json, 'alias'),
  email: textIn(json, 'email'),
  permission: readJsonPath(['permission'], json, 'integer') ?? 0,
});
