import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { deepCopyJson } from '../../src/core/json/write';
import { type Account, perAccount } from '../accounts';
import { type AnswerMap, allowOnly, requireFound, idsIn, pageOf, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { isEmail } from '../credentials';
import { nextId } from '../liveDocuments';
import { isSystem, kindOf } from '../selection';

const listNames = { friends: 'friends', tech: 'technicians' } as const;
type Kind = keyof typeof listNames;
/** Statuses of friends and technicians. */
const incoming = 0;
const accepted = 1;
const rejected = 2;
const outgoing = 3;

const verasEmail = 'vera@home.test';

const peopleOf = perAccount(
  ({ home, email }) => ({
    friends: new Map<number, JsonMap>([
      // Users who share something with this account are friends
      ...Array.from(new Set(home.owners.values()), (user_id, at): [number, JsonMap] => [
        11 + at,
        { id: 11 + at, user_id, name: 'Ann', email: 'ann@home.test', status: accepted },
      ]),
      [1, { id: 1, user_id: 501, name: 'Boris', email: 'boris@home.test', alias: 'Neighbour', status: accepted }],
      ...(email === verasEmail
        ? []
        : [[2, { id: 2, user_id: 502, name: 'Vera', email: verasEmail, status: accepted }] as const]),
      [
        3,
        {
          id: 3,
          user_id: 503,
          name: 'Gleb',
          email: 'gleb@home.test',
          status: incoming,
          message: 'Let me see it',
        },
      ],
    ]),
    tech: new Map<number, JsonMap>([
      [
        7,
        {
          id: 7,
          user_id: 601,
          first_name: 'Pavel',
          second_name: 'Orlov',
          email: 'orlov@heat.test',
          status: accepted,
        },
      ],
    ]),
  }),
  () => ({ friends: new Map(), tech: new Map() }),
);

const requestedPerson = ({ user, id }: Exchange, kind: Kind) =>
  requireFound(peopleOf(user)[kind].get(id), 'userNotFound');

/** A friend or technician, as the journal names them. */
export function personOf(user: Account, kind: Kind, userId: number): JsonMap | undefined {
  const person = [...peopleOf(user)[kind].values()].find((person) => person.user_id === userId);
  if (!person) return undefined;
  const {
    id = 0,
    email = '',
    alias = '',
    name = `${String(person.first_name)} ${String(person.second_name)}`,
  } = person;
  return { id: userId, member_id: id, email, alias, name };
}

/** How many friends and technicians wait for an answer. */
export const waitingPeople = (user: Account) => {
  const count = (kind: Kind) => [...peopleOf(user)[kind].values()].filter(({ status }) => status === incoming).length;
  return { friends: count('friends'), technicians: count('tech') };
};

/** Ends the sharing of what a user has given up. */
export function endRefusedSharing({ accounts }: Cloud, { email, home }: Account) {
  for (const owner of accounts) {
    const friend = [...peopleOf(owner).friends.values()].find((person) => person.email === email);
    for (const [id, people] of owner.home.shares)
      if (people.has(Number(friend?.user_id)) && !home.objects.has(id))
        owner.home.share(id, Number(friend!.user_id), 0);
  }
}

/** Friends, technicians, and the objects shared with them. */
export function people(cloud: Cloud) {
  for (const kind of ['friends', 'tech'] as const) {
    cloud.newCabinet('GET', `access/${kind}`, ({ user, params }) => {
      allowOnly(params, 'statuses', 'page', 'per_page', 'text', 'order_by', 'order');
      const statuses = String(params.statuses ?? '').split(',');
      const text = String(params.text ?? '').toLowerCase();
      const matches = [...peopleOf(user)[kind].values()].filter(
        (person) =>
          (params.statuses === undefined || statuses.includes(String(person.status))) &&
          JSON.stringify(Object.values(person)).toLowerCase().includes(text),
      );
      const nameOf = ({ name, second_name }: JsonMap) => String(name ?? second_name);
      if (params.order_by === 'name') matches.sort((a, b) => nameOf(a).localeCompare(nameOf(b)));
      if (params.order === 'desc') matches.reverse();
      const { pageItems, pagination } = pageOf(matches, params);
      return { [listNames[kind]]: pageItems, pagination };
    });
    cloud.newCabinet('GET', `access/${kind}/:id`, (exchange) => requestedPerson(exchange, kind));
  }

  const answerStatusChange = (user: Account) => {
    cloud.streams.notifyAccount(user, { access: waitingPeople(user) });
    return {};
  };
  cloud.newCabinet('PATCH', 'access/friends/:id/status', (exchange) => {
    const friend = requestedPerson(exchange, 'friends');
    const { user } = exchange;
    const { action, ...unknownParams } = exchange.params;
    if (Object.keys(unknownParams).length) return refuse('invalidFriendStatus');
    if (action === 'accept') friend.status = accepted;
    // Rejected people stay listed, so that the user can see who was refused
    else if (action === 'reject') friend.status = rejected;
    else if (action === 'cancel' || action === 'remove') {
      peopleOf(user).friends.delete(exchange.id);
      const isShared = (object: JsonMap) => user.home.isSharedWith(object, Number(friend.user_id));
      const sharedIds = [...user.home.objects.values()].filter(isShared).map(({ id }) => Number(id));
      setPermission(cloud, user, sharedIds, friend, 0);
    } else return refuse('invalidFriendStatus');
    return answerStatusChange(user);
  });
  cloud.newCabinet('PATCH', 'access/tech/:id/status', (exchange) => {
    const technician = requestedPerson(exchange, 'tech');
    const { status, ...unknownParams } = exchange.params;
    if ((status !== accepted && status !== rejected) || Object.keys(unknownParams).length)
      return refuse('invalidFriendStatus');
    technician.status = status;
    return answerStatusChange(exchange.user);
  });

  const isText = (value?: Json) => typeof value === 'string' && value !== '' && value === value.trim();
  cloud.newCabinet('PUT', 'access/friends/alias', ({ user, params }) => {
    allowOnly(params, 'user_id', 'alias');
    const { user_id, alias = '' } = params;
    if (alias !== null && !isText(alias)) return refuse('invalidParameters');
    const friend = [...peopleOf(user).friends.values()].find((person) => person.user_id === user_id);
    requireFound(friend, 'userNotFound').alias = alias;
    return {};
  });
  cloud.newCabinet('POST', 'access/friends/requests', ({ user, params }) => {
    allowOnly(params, 'email', 'alias', 'message');
    const { email, alias, message } = params;
    if (!isEmail(email)) return refuse('invalidEmail');
    if (![alias, message].every((text) => text === undefined || isText(text))) return refuse('invalidParameters');
    if (email === user.email) return refuse('ownEmail');
    const { friends } = peopleOf(user);
    if ([...friends.values()].some((person) => person.email === email)) return refuse('friendExists');
    const id = nextId(friends.keys());
    const texts = { email, alias: alias ?? '', message: message ?? '' };
    friends.set(id, { id, user_id: 500 + id, name: email.split('@')[0]!, ...texts, status: outgoing });
    return {};
  });
  shareObjects(cloud);
}

function shareObjects(cloud: Cloud) {
  const personByUserId = (user: Account, id: number) =>
    [...peopleOf(user).friends.values(), ...peopleOf(user).tech.values()].find((person) => person.user_id === id);

  const changeSharing = (user: Account, params: JsonMap, permission: number) => {
    allowOnly(params, 'user_ids', 'object_ids', 'system_perm', 'block_perm');
    const { user_ids, object_ids, system_perm, block_perm } = params;

    if (!Array.isArray(user_ids) || !Array.isArray(object_ids) || !user_ids.length || !object_ids.length)
      return refuse('invalidParameters');
    if (!isScope(system_perm, ['parent', 'devices', 'programs']) || !isScope(block_perm, ['parent', 'devices']))
      return refuse('invalidParameters');
    const objects = idsIn(object_ids).map((id) => requireFound(user.home.objects.get(id), 'objectNotFound'));
    if (objects.some((object) => user.home.ownerOf(object) !== undefined)) return refuse('noPermission');
    const people = user_ids.map((id) => requireFound(personByUserId(user, Number(id)), 'userNotFound'));
    const ids = objects.flatMap((object) => idsInScope(user, object, system_perm, block_perm));
    for (const person of people) setPermission(cloud, user, ids, person, permission);
    return {};
  };
  cloud.newCabinet('POST', 'sharing', ({ user, params: { permission, ...params } }) =>
    [1, 2, 3].includes(Number(permission))
      ? changeSharing(user, params, Number(permission))
      : refuse('invalidParameters'),
  );
  cloud.newCabinet('DELETE', 'sharing', ({ user, params }) => changeSharing(user, params, 0));
  cloud.newCabinet('GET', 'sharing/:id/info', ({ user, id }) => {
    const owner = user.home.ownerOf(requireFound(user.home.objects.get(id), 'objectNotFound'));
    const describeUser = (person: number, permission: number) => {
      const account = cloud.accounts.find((one) => one.id === person);
      const { name = account?.email.split('@')[0], alias, email = account?.email } = personByUserId(user, person) ?? {};
      return { user_id: person, name, alias, email, permission };
    };
    // The receiver of an object learns who owns it, but not who else has it
    if (owner !== undefined) return { users: [], owner: describeUser(owner, 3) };
    return { users: [...(user.home.shares.get(id) ?? [])].map((share) => describeUser(...share)) };
  });

  for (const kind of ['devices', 'programs']) {
    const sharesOfFriend = (user: Account, params: JsonMap): AnswerMap => {
      allowOnly(params, 'ids', 'friend_id');
      const { ids, friend_id: friend } = params;
      if (!Number.isInteger(friend)) throw refuse('invalidParameters');
      const sharesOf = (id: number) => {
        const permission = user.home.shares.get(id)?.get(Number(friend));
        return permission ? [{ user_id: friend, permission }] : [];
      };
      return { sharing: new Map(idsIn(ids).map((id) => [id, sharesOf(id)])) };
    };
    cloud.newCabinet('POST', `${kind}/list/sharing`, ({ user, params }) => sharesOfFriend(user, params), {
      version: 'v4',
    });
    cloud.newCabinet(
      'POST',
      `${kind}/list/sharing`,
      ({ user, params: { subscription_hash: hash, ...params } }) => {
        const stream = cloud.streams.byHash(hash);
        if (!stream) return refuse('unknownStream');
        stream.send('sharing', sharesOfFriend(user, params));
        return {};
      },
      { version: 'v3' },
    );
  }
  cloud.newCabinet(
    'POST',
    'objects/owner',
    ({ user, params }) => ({
      owners: new Map(
        idsIn(params.ids).map((id) => [id, { id: user.home.ownerOf(user.home.objects.get(id) ?? {}) ?? user.id }]),
      ),
    }),
    { version: 'v4' },
  );
}

/** Shares objects with a person, or stops sharing them by permission 0. */
function setPermission(cloud: Cloud, giver: Account, ids: number[], person: JsonMap, permission: number) {
  const personId = Number(person.user_id);
  const receiver = cloud.account(String(person.email), 'new');
  for (const id of ids) {
    giver.home.share(id, personId, permission);
    if (receiver) updateReceiver(giver, id, personId, receiver);
  }
}

/** Adds a shared object to the receiver's home, updates its permission, or removes it. */
function updateReceiver(giver: Account, id: number, personId: number, { home }: Account) {
  const object = giver.home.objects.get(id)!;
  const permission = giver.home.shares.get(id)?.get(personId);
  const receivedObject = home.objects.get(id);
  if (receivedObject && home.ownerOf(receivedObject) !== giver.id) return;
  // Removes what is below it, too, unless that is shared by itself.
  if (!permission) return home.remove(id, (other) => giver.home.isSharedWith(other, personId));
  home.owners.set(Number(object.system_id), giver.id);
  if (receivedObject) home.set(id, 'access.permission', permission);
  else home.add({ ...deepCopyJson(object), access: { permission, sharing: 2 } });
}

const isScope = (scope: Json | undefined, members: readonly string[]) =>
  scope === undefined ||
  (isJsonMap(scope) &&
    Object.keys(scope).length === members.length &&
    members.every((name) => typeof scope[name] === 'boolean') &&
    Object.values(scope).includes(true));

/** The ids that a grant covers: a controller with its devices and programmes, or a block with its channels. */
function idsInScope(
  { home }: Account,
  object: JsonMap,
  systemScope: Json | undefined,
  blockScope: Json | undefined,
): number[] {
  const scope = isSystem(object) ? systemScope : blockScope;
  if (!isJsonMap(scope)) return [Number(object.id)];
  const childObjects = [...home.objects.values()].filter((other) =>
    isSystem(object)
      ? other.system_id === object.id && other !== object && scope[kindOf(other)] === true
      : other.parent_id === object.id && scope.devices === true,
  );
  return [...(scope.parent === false ? [] : [object]), ...childObjects].map(({ id }) => Number(id));
}
