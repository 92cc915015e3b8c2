/*
 * Manages whom a user of the old cabinet trusts and which rights those people have to the user's
 * objects and projects. The grants are kept per account, by kind, then by the id of the object or
 * project, then by person. Routes check ownership with ownIdIn before they show or change a grant.
 * For objects, granting and revoking also update the share status in the user's home, so the two
 * must change together.
 */
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { type Account, perAccount } from '../accounts';
import { refuseOld } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { isEmail } from '../credentials';
import { oldPeopleOf, type OldPerson } from '../oldPeople';

/** The share status of an object that the user shares with others. */
const sharedByUser = 3;

/**
 * The kind also forms the parameter names, as in id_object and id_project, so renaming a member
 * would change what requests must contain.
 */
type Kind = 'object' | 'project';
/** The users of each object or project, with their rights. */
type Grants = Map<number, Map<number, string>>;
/**
 * An account begins with one shared object. Granting and revoking change these nested maps in
 * place.
 */
const grantsOf = perAccount((): Record<Kind, Grants> => ({
  object: new Map([[3102, new Map([[703, 'r']])]]),
  project: new Map(),
}));
/**
 * Objects can be shared with either of two rights, projects with a single one. Other values are
 * refused in grant.
 */
const rights: Readonly<Record<Kind, readonly string[]>> = { object: ['r', 'x'], project: ['rwx'] };

/** The people whom a user of the old cabinet trusts, and their rights. */
export function oldSharing(cloud: Cloud) {
  trustedUsers(cloud);

  cloud.oldCabinet('objects/list_object_users', ['id_object', 'list_raraz', 'list_amount'], ({ user, params }) => ({
    list: usersOf(user, 'object', ownIdIn(user, 'object', params)),
  }));
  cloud.oldCabinet('projects/list_project_users', ['id_project', 'list_raraz', 'list_amount'], ({ user, params }) => ({
    list: pageOf(params, usersOf(user, 'project', ownIdIn(user, 'project', params))),
  }));
  cloud.oldCabinet('objects/set_objects_security_for_users', ['data'], grant('object'));
  cloud.oldCabinet('projects/set_project_security_for_user', ['data'], grant('project'));
  cloud.oldCabinet('objects/remove_objects_from_users', ['data'], ({ user, params }) => {
    const entries = entriesIn(params, ['id_user', 'id_object']);
    // Ownership is checked for the whole list before the first right is revoked, so an unknown
    // object in a later entry leaves the grants unchanged.
    for (const entry of entries) ownIdIn(user, 'object', entry);
    for (const { id_user, id_object } of entries) revoke(user, 'object', Number(id_object), Number(id_user));
    return {};
  });
  cloud.oldCabinet('projects/remove_project_from_user', ['id_user', 'id_project'], ({ user, params }) => {
    revoke(user, 'project', ownIdIn(user, 'project', params), Number(params.id_user));
    return {};
  });
}

function trustedUsers(cloud: Cloud) {
  cloud.oldCabinet('user/get_friendly_users', ['list_raraz', 'list_amount'], ({ user, params }) => ({
    list: pageOf(params, oldPeopleOf(user).trusted.map(describePerson)),
  }));
  cloud.oldCabinet(
    'user/set_request_for_add_friendly_user',
    ['email', 'message'],
    ({ user, params: { email, message } }) => {
      if (!isEmail(email) || typeof message !== 'string') return refuseOld('malformed');
      // The user's own address counts as known, so users cannot add themselves.
      const isKnown = email === user.email || oldPeopleOf(user).trusted.some((person) => person.email === email);
      return isKnown ? refuseOld('alreadyExists') : {};
    },
  );
  // Deleting a person also revokes all their rights
  cloud.oldCabinet('user/delete_friendly_user', ['id_user'], ({ user, params: { id_user: id } }) => {
    const { trusted } = oldPeopleOf(user);
    // personIn throws for an unknown person, so indexOf does find the entry and splice removes the
    // right one.
    trusted.splice(trusted.indexOf(personIn(user, id)), 1);
    // Goes through revoke instead of deleting the grants directly, because revoke also resets the
    // share status of objects that have no users left.
    for (const kind of ['object', 'project'] as const)
      for (const grantedId of grantsOf(user)[kind].keys()) revoke(user, kind, grantedId, Number(id));
    return {};
  });
  cloud.oldCabinet(
    'PUT v1/users/edit_friendly_users_alias',
    ['alias', 'friend_id'],
    ({ user, params: { alias, friend_id: id } }) => {
      // This route takes the id as a string, while people are stored with numbers, so it is
      // converted for the strict search in personIn.
      if (typeof alias !== 'string' || typeof id !== 'string') return refuseOld('malformed');
      personIn(user, Number(id)).alias = alias;
      return {};
    },
  );
}

/**
 * The id goes out under the name id_user; the person's other members are passed on unchanged.
 */
const describePerson = ({ id, ...person }: OldPerson): JsonMap => ({ id_user: id, ...person });

function personIn(user: Account, id: Json | undefined): OldPerson {
  const person = oldPeopleOf(user).trusted.find((person) => person.id === id);
  if (!person) throw refuseOld('notFound');
  return person;
}

/**
 * The defaults give the first 40 entries. A start of 40 with the same amount gives the entries at
 * indexes 40 to 79, and a start beyond the end gives an empty list.
 */
const pageOf = ({ list_raraz: from = 0, list_amount: amount = 40 }: JsonMap, list: JsonMap[]) =>
  list.slice(Number(from), Number(from) + Number(amount));

/** The id in the parameters, which must name the user's own object or project. */
function ownIdIn({ oldHome }: Account, kind: Kind, params: JsonMap): number {
  const id = params[`id_${kind}`];
  if (!Number.isInteger(id)) throw refuseOld('malformed', { name: `id_${kind}` });
  const record =
    kind === 'object' ? oldHome.objects.get(Number(id))?.json : oldHome.projects.find((one) => one.id === id);
  // An object that someone else shares with the user is refused in the same way as one that does
  // not exist. A record without an owner_status counts as the user's own.
  if (!record || record.owner_status === false) throw refuseOld('notFound');
  return Number(id);
}

/**
 * Goes through the trusted people, not the grants, so the result keeps their order and leaves out
 * those without a right.
 */
const usersOf = (user: Account, kind: Kind, id: number): JsonMap[] =>
  oldPeopleOf(user).trusted.flatMap((person) => {
    const security = grantsOf(user)[kind].get(id)?.get(person.id);
    return security === undefined ? [] : { ...describePerson(person), security };
  });

/** Parses "data", a list of maps with exactly these members. */
function entriesIn({ data }: JsonMap, members: readonly string[]): JsonMap[] {
  // The equal count together with the presence of each name means that no member is missing and
  // none is extra. The types of the values are left to the callers.
  const isValid = (entry: Json): entry is JsonMap =>
    isJsonMap(entry) && Object.keys(entry).length === members.length && members.every((name) => name in entry);
  if (!Array.isArray(data) || !data.every(isValid)) throw refuseOld('malformed', { name: 'data' });
  return data;
}

/**
 * Returns the handler for one kind, so that objects and projects share the same checks.
 */
const grant =
  (kind: Kind) =>
  ({ user, params }: Exchange) => {
    const entries = entriesIn(params, ['id_user', `id_${kind}`, 'security']);
    // The entries are fully checked here and applied afterwards. A bad right, a foreign object or
    // an unknown person in a later entry thus prevents the earlier ones from being applied as
    // well.
    const newGrants = entries.map((entry) => {
      if (!rights[kind].includes(String(entry.security))) throw refuseOld('malformed', { name: 'security' });
      return [ownIdIn(user, kind, entry), personIn(user, entry.id_user).id, String(entry.security)] as const;
    });
    const grants = grantsOf(user)[kind];
    for (const [id, person, security] of newGrants) {
      // The inner map is created with the first grant. A further grant to the same person replaces
      // the previous right, also within one request.
      grants.set(id, (grants.get(id) ?? new Map<number, string>()).set(person, security));
      if (kind === 'object') user.oldHome.set(id, 'lk.share_status', sharedByUser);
    }
    return {};
  };

/**
 * Revoking a right that was never granted is harmless to the grants. The share status of an object
 * drops to 0 once nobody is left, and also if it had no grants at all.
 */
function revoke(user: Account, kind: Kind, id: number, person: number) {
  const users = grantsOf(user)[kind].get(id);
  users?.delete(person);
  if (kind === 'object' && !users?.size) user.oldHome.set(id, 'lk.share_status', 0);
}
