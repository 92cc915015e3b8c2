import { settingsSections } from '../../src/core/catalog/settings';
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { readJsonPath, valueIn } from '../../src/core/json/read';
import { type AnswerMap, checkNames, idsIn, pageOf, refuse } from '../answers';
import { catalog } from '../catalog';
import type { Cloud, Exchange } from '../cloud';
import { changesLists, entriesFor, type Home, type HomeEvent, runningEvent } from '../home';
import {
  checkQuery,
  countedMembers,
  type Domain,
  filterOf,
  filtersOf,
  isSystem,
  kindOf,
  membersRead,
  select,
  statusOf,
  treeOf,
} from '../selection';
import type { Stream } from '../streams';
import { networksSeen } from '../wifi';

type Kind = 'devices' | 'programs';
const kinds: Kind[] = ['devices', 'programs'];
const v3 = { version: 'v3' } as const;

const idOf = (object: JsonMap) => Number(object.id);
const byId = (objects: JsonMap[]) => new Map(objects.map((object) => [idOf(object), object]));

function withoutSettings(object: JsonMap): JsonMap {
  const { settings, ...rest } = object;
  return settings === undefined ? object : rest;
}

/** The permission to view an object without changing it. */
const viewOnly = 1;
/** Commands that need a timeout of 60 seconds; all others have none. */
const commandsWithTimeout = new Set([0, 15, 20, 23, 34, 35, 39, 40, 41, 44, 45, 47, 48]);

/** The v3 streams of lists and objects, commands, and changes in the cloud itself, such as favourites. */
export function objects(cloud: Cloud) {
  for (const kind of kinds) {
    cloud.stream(`sse/${kind}/list`, (stream) => followList(stream, kind), v3);
    cloud.stream(`sse/${kind}/hierarchy`, (stream) => followHierarchy(stream, kind), v3);
    cloud.stream(`sse/${kind}/filters`, (stream) => followFilters(stream, kind), v3);
    cloud.stream(`sse/${kind}/:id`, (stream) => followObject(stream, kind), v3);
    cloud.newCabinet('PUT', `${kind}/hierarchy/add`, (exchange) => openNode(cloud, exchange, kind), v3);
    cloud.newCabinet('POST', `${kind}/:id/settings`, (exchange) => sendSettings(cloud, exchange), v3);
    cloud.newCabinet('POST', `${kind}/:id/command`, (exchange) => takeCommand(cloud, exchange, kind));
    cloud.newCabinet('PATCH', `${kind}/order`, moveObject);
  }
  cloud.stream('sse/commands/:id/scan_wifi', (stream) => stream.send('create', { list: networksSeen }), v3);
  cloud.newCabinet('POST', 'commands/:id', (exchange) => takeCommand(cloud, exchange, 'devices', true));

  cloud.stream('sse/objects/list/light', (stream) => followAll(stream, 'all'), v3);
  cloud.stream('sse/devices/power-network', (stream) => followAll(stream, 'devices', true), v3);
  cloud.stream('sse/objects/search', followSearch, v3);
  cloud.newCabinet('PUT', 'objects/search/add', (exchange) => searchOn(cloud, exchange), v3);
  cloud.newCabinet('GET', 'objects/attention', ({ user }) => ({ objects: troubledIn(user.home) }), v3);

  for (const [path, member] of [
    ['favorites', 'favorite'],
    ['hidden', 'hidden'],
  ] as const)
    cloud.newCabinet('PUT', `objects/${path}`, ({ user, params }) => {
      checkNames(params, 'ids', 'status');
      const ids = idsIn(params.ids);
      if (typeof params.status !== 'boolean') return refuse(1001);
      if (!ids.every((id) => user.home.objects.has(id))) return refuse(5011);
      for (const id of ids) user.home.set(id, member, params.status);
      return {};
    });
  cloud.newCabinet('DELETE', 'objects', ({ user, params }) => {
    const { home } = user;
    checkNames(params, 'ids');
    const ids = idsIn(params.ids);
    // Own controllers are removed by "devices/delete_system"
    const canGo = (object?: JsonMap) => object && (!isSystem(object) || home.ownerOf(object) !== undefined);
    if (!ids.every((id) => canGo(home.objects.get(id)))) return refuse(5011);
    for (const id of ids) home.remove(id);
    return {};
  });
  cloud.newCabinet('POST', 'devices/delete_system', ({ user, params }) => {
    checkNames(params, 'id');
    const system = user.home.objects.get(Number(params.id));
    if (!system || !isSystem(system)) return refuse(5011);
    user.home.remove(idOf(system));
    return {};
  });
}

/** Runs a command. On v3, a command to a system needs no timeout, and can name the stream for its result. */
function takeCommand(cloud: Cloud, { user, id, params, request }: Exchange, kind: Kind, isForSystem = false) {
  const object = user.home.objects.get(id);
  if (!object || kindOf(object) !== kind || (isForSystem && !isSystem(object))) return refuse(5011);
  const { command, payload, timeout, ctx, ...others } = params;
  const isV3ForSystem = isForSystem && request.url.includes('/api/v3/');
  const channel = isJsonMap(ctx) ? ctx.channel_name : undefined;
  const hasContext = ctx === undefined || (isV3ForSystem && typeof channel === 'string');
  const isKnown = typeof command === 'number' && Number.isInteger(command) && !Object.keys(others).length;
  const hasPayload = payload === undefined || (isJsonMap(payload) && Object.keys(payload).length > 0);
  const limit = isKnown && commandsWithTimeout.has(command) ? 60 : undefined;
  const hasLimit = timeout === limit || (isV3ForSystem && timeout === undefined);
  if (!isKnown || !hasPayload || !hasLimit || !hasContext) return refuse(1001);
  if (!user.home.understands(command, isJsonMap(payload) ? payload : {})) return refuse(5010);
  if (readJsonPath(['access', 'permission'], object, 'integer') === viewOnly) return refuse(1002);
  if (statusOf(user.home.systemOf(object)) === 19) return refuse(5023);
  const answer = user.home.runCommand({ objectId: id, code: command, payload: isJsonMap(payload) ? payload : {} });
  const stream = cloud.streams.byHash(channel);
  if (stream) tellResult(stream, answer.command_id);
  return answer;
}

/** Sends the result of a v3 command on the stream that the command named. */
function tellResult(stream: Stream, command: string | undefined) {
  const unwatch = stream.user.home.watch((event) => {
    if (event.type !== 'finished' || event.command !== command) return;
    stream.send('state', { code: event.code });
    unwatch();
  });
  stream.whenClosed(unwatch);
}

function sendSettings(cloud: Cloud, { user, id, params }: Exchange) {
  const stream = cloud.streams.byHash(params.subscription_hash);
  const object = user.home.objects.get(id);
  if (!stream || !object) return refuse(stream ? 5011 : 5021);
  stream.send('settings', { settings: object.settings });
  return {};
}

/** Moves an object to its sibling's place with this order; those in between move up or down. */
function moveObject({ user, params }: Exchange) {
  checkNames(params, 'object_id', 'order');
  const { home } = user;
  const object = home.objects.get(Number(params.object_id));
  if (!object) return refuse(5011);
  const siblings = [...home.objects.values()]
    .filter((other) => other.parent_id === object.parent_id && kindOf(other) === kindOf(object))
    .sort((a, b) => Number(a.order) - Number(b.order));
  const orders = siblings.map(({ order }) => order!);
  const place = orders.indexOf(params.order!);
  if (place < 0) return refuse(5010);
  siblings.splice(siblings.indexOf(object), 1);
  siblings.splice(place, 0, object);
  siblings.forEach((sibling, index) => {
    if (sibling.order !== orders[index]) home.set(idOf(sibling), 'order', orders[index]!);
  });
  return {};
}

function followList(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { params } = stream.exchange;
  checkQuery(params);
  const find = () => select(home, kind, filterOf(params), params);
  const found = find();
  const { shown, pagination } = pageOf(found, params, 40);
  stream.send('create', { objects: byId(shown.map(withoutSettings)), pagination });
  return follow(stream, shown.map(idOf), found.map(idOf), find);
}

/** Streams a tree: first the systems, then the objects below those that are unfolded. */
function followHierarchy(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  checkQuery(stream.exchange.params);
  const find = () => treeOf(home, kind, filterOf(stream.exchange.params)).top;
  const top = find();
  stream.send('create', { objects: byId(top.map(withoutSettings)) });
  const endings = [follow(stream, top.map(idOf), top.map(idOf), find), followUnfolded(stream, kind)];
  return () => endings.forEach((end) => end());
}

/** Streams new and removed objects below the unfolded ones. */
function followUnfolded(stream: Stream, kind: Kind) {
  return stream.user.home.watch((event) => {
    if (event.type === 'add') {
      const { object } = event;
      if (kindOf(object) !== kind || !stream.unfolded.has(Number(object.parent_id))) return;
      stream.shown.add(idOf(object));
      stream.send('add', { objects: byId([withoutSettings(object)]) });
    } else if (event.type === 'remove' && stream.shown.delete(event.id))
      stream.send('update', { updates: [{ jsonpath: '', operation: 'delete', key: event.id }] });
  });
}

function openNode(cloud: Cloud, { user, params, request }: Exchange, kind: Kind) {
  const stream = cloud.streams.byHash(request.headers.get('subscription-hash'));
  if (!stream) return refuse(5021);
  if (typeof params.parent_id !== 'string') return refuse(1001);
  const { below } = treeOf(user.home, kind, filterOf(stream.exchange.params));
  const children = below.get(Number(params.parent_id)) ?? [];
  stream.send('add', { objects: byId(children.map(withoutSettings)) });
  for (const child of children) stream.shown.add(idOf(child));
  stream.unfolded.add(Number(params.parent_id));
  return {};
}

/** Streams all objects of the account, or all devices. */
function followAll(stream: Stream, domain: Domain, tellsDeleted = false) {
  const find = () => select(stream.user.home, domain, {});
  const found = find();
  stream.send('create', { objects: byId(found.map(withoutSettings)) });
  return follow(stream, found.map(idOf), found.map(idOf), find, tellsDeleted);
}

/** Streams the first objects and their running commands. The client asks for the others. */
function followSearch(stream: Stream) {
  const { home } = stream.user;
  const find = () => select(home, 'all', {});
  const found = find();
  const { shown, pagination } = pageOf(found, { per_page: stream.exchange.params.size ?? 1000 });
  const ids = shown.map(idOf);
  stream.send('create', { objects: byId(shown.map(withoutSettings)), pagination, ...runningOn(home, new Set(ids)) });
  const endings = [
    follow(stream, ids, found.map(idOf), find),
    home.watch((event) => {
      const running = event.type !== 'add' && stream.shown.has(event.id) && runningEvent(home, event);
      if (running) stream.send(...running);
    }),
  ];
  return () => endings.forEach((end) => end());
}

function searchOn(cloud: Cloud, { user, params, request }: Exchange) {
  const stream = cloud.streams.byHash(request.headers.get('subscription-hash'));
  if (!stream) return refuse(5021);
  const cursor = Number(params.cursor);
  const more = select(user.home, 'all', {}).slice(cursor, cursor + Number(params.limit));
  if (!more.length) return undefined;
  for (const object of more) stream.shown.add(idOf(object));
  stream.send('add', { objects: byId(more.map(withoutSettings)) });
  return {};
}

/**
 * Streams the changes of a list. Changed objects are named as the instance; added and removed ones are entries without
 * one. Objects that were in the list but not sent yet stay unsent. With `tellsDeleted`, deleted objects come as an
 * event of their own, and each entry names its collection.
 */
function follow(stream: Stream, shown: number[], found: number[], find: () => JsonMap[], tellsDeleted = false) {
  let known = new Set(found);
  const members = membersRead(filterOf(stream.exchange.params), stream.exchange.params);
  for (const id of shown) stream.shown.add(id);
  return stream.user.home.watch((event) => {
    if (event.type === 'update' && stream.shown.has(event.id)) {
      const seen = event.updates.filter(({ jsonpath }) => !/^(\$\.)?settings\b/.test(String(jsonpath)));
      if (seen.length) stream.send('update', { updates: entriesFor(event.id, seen) });
    }
    if (!changesLists(event, members)) return;
    if (tellsDeleted && event.type === 'remove' && stream.shown.delete(event.id))
      stream.send('delete', { objects: [event.id] });
    const now = find();
    const ids = new Set(now.map(idOf));
    const entry = { ...(tellsDeleted && { instance: { root: 'objects' } }), jsonpath: '' };
    const updates = [
      ...now
        .filter((object) => !known.has(idOf(object)))
        .map((object) => ({ ...entry, operation: 'add', key: object.id, value: withoutSettings(object) })),
      ...[...known]
        .filter((id) => !ids.has(id) && stream.shown.has(id))
        .map((id) => ({ ...entry, operation: 'delete', key: id })),
    ];
    for (const { operation, key } of updates) stream.shown[operation === 'add' ? 'add' : 'delete'](Number(key));
    known = ids;
    if (updates.length) stream.send('update', { updates });
  });
}

/** Objects that need attention, and their systems without a state, whose names the app shows. */
function troubledIn(home: Home) {
  const found = select(home, 'all', { attention: true });
  const systems = found.map((object) => home.systemOf(object)).filter((system) => system !== undefined);
  const named = systems.map(({ id, name, type }) => ({ id, name, type }) as JsonMap);
  return new Map([...byId(named), ...byId(found.map(withoutSettings))]);
}

/** Streams the counts of filters. An update only says that they have changed. */
function followFilters(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const state = () => {
    const filters = filtersOf(home, kind);
    return { filters, objects: byId(filters.systems.map((id) => home.objects.get(id)!)) };
  };
  stream.send('create', state());
  let last = JSON.stringify(state().filters);
  return home.watch((event) => {
    const now = changesLists(event, countedMembers) ? JSON.stringify(filtersOf(home, kind)) : last;
    if (now !== last) stream.send('update', {});
    last = now;
  });
}

/** Streams one object with its related objects. */
function followObject(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { id } = stream.exchange;
  const object = home.objects.get(id);
  if (!object || kindOf(object) !== kind) throw refuse(5011);
  const related = relatedTo(home, object);
  for (const other of related) stream.shown.add(idOf(other));
  stream.send('create', { objects: byId(related.map(withoutSettings)), ...runningOn(home, stream.shown) });
  return home.watch((event) => sendToObject(stream, event));
}

/** Running commands and processes of these objects. */
function runningOn({ commands, processes }: Home, ids: ReadonlySet<number>) {
  const among = (all: ReadonlyMap<string, AnswerMap>) =>
    new Map([...all].filter(([, { object_id }]) => ids.has(Number(object_id))));
  return { commands: among(commands), processes: among(processes) };
}

function sendToObject(stream: Stream, event: HomeEvent) {
  if (event.type === 'add') {
    if (event.object.parent_id !== stream.exchange.id) return;
    stream.shown.add(idOf(event.object));
    stream.send('add', { objects: byId([withoutSettings(event.object)]) });
  } else if (stream.shown.has(event.id)) {
    if (event.type === 'update') stream.send('update', { updates: entriesFor(event.id, event.updates) });
    const running = runningEvent(stream.user.home, event);
    if (running) stream.send(...running);
  }
}

/** The object, its system, parent and children, and those that its readings and settings name by id. */
function relatedTo(home: Home, object: JsonMap): JsonMap[] {
  const named = new Set<Json | undefined>([object.id, object.system_id, object.parent_id]);
  const { children } = isJsonMap(object.dashboard) ? object.dashboard : {};
  if (Array.isArray(children)) for (const id of children) named.add(id);
  const settings = catalog.view(Number(object.type), settingsSections).flatMap(({ groups }) => groups.flat());
  for (const { control } of settings)
    if (control.kind === 'object' || control.kind === 'objects')
      for (const id of [valueIn(object, control.path)].flat()) named.add(id);
  return [...home.objects.values()].filter((other) => named.has(other.id) || other.parent_id === object.id);
}
