/*
 * Serves the v3 streams of objects. Except for the Wi-Fi scan, a stream sends its first state as
 * `create`, then watches the home and sends what changes; its handler returns the function that
 * ends the watch. Later requests find their stream by its hash and send more through it. For
 * streams of objects, `sentIds` ties this together: it records what the client has, and updates go
 * out only for those ids. Lists and trees share one watcher, which selects again after an event
 * and compares the result with the selection before.
 */
import { settingsSections } from '../../src/core/catalog/settings';
import { isJsonMap, type Json, type JsonMap } from '../../src/core/json/json';
import { valueIn } from '../../src/core/json/read';
import { allowOnly, type AnswerMap, pageOf, refuse } from '../answers';
import { catalog } from '../catalog';
import type { Cloud, Exchange } from '../cloud';
import { canChangeLists, updateEntries, type Home, type HomeEvent, runningEvent } from '../home';
import {
  checkV3Query,
  countedMembers,
  type Domain,
  v4FilterOf,
  filtersOf,
  type Kind,
  kindOf,
  kinds,
  membersRead,
  select,
  treeOf,
} from '../selection';
import type { Stream } from '../streams';
import { visibleNetworks } from '../wifi';

const onlyV3 = { version: 'v3' } as const;

const idOf = (object: JsonMap) => Number(object.id);
const byId = (objects: JsonMap[]) => new Map(objects.map((object) => [idOf(object), object]));

/**
 * Returns a copy, so the object in the home keeps its settings. One without settings is returned
 * itself.
 */
function withoutSettings(object: JsonMap): JsonMap {
  const { settings, ...rest } = object;
  return settings === undefined ? object : rest;
}

/** Sends objects without their settings. From then on, the stream also sends their changes. */
function sendObjects(stream: Stream, type: 'create' | 'add', objects: JsonMap[], moreMembers?: AnswerMap) {
  // Watchers skip ids that aren't in this set, so this is what makes later changes reach the
  // client. Sending an object again leaves the set as it was.
  for (const object of objects) stream.sentIds.add(idOf(object));
  stream.send(type, { objects: byId(objects.map(withoutSettings)), ...moreMembers });
}

/** The v3 streams of objects and their lists, and the requests that add to them. "live.ts" has those of v4. */
export function objectStreams(cloud: Cloud) {
  for (const kind of kinds) {
    cloud.stream(`sse/${kind}/list`, (stream) => streamList(stream, kind), onlyV3);
    cloud.stream(`sse/${kind}/hierarchy`, (stream) => streamHierarchy(stream, kind), onlyV3);
    cloud.stream(`sse/${kind}/filters`, (stream) => streamFilters(stream, kind), onlyV3);
    cloud.stream(`sse/${kind}/:id`, (stream) => streamObject(stream, kind), onlyV3);
    cloud.newCabinet('PUT', `${kind}/hierarchy/add`, (exchange) => unfoldNode(cloud, exchange, kind), onlyV3);
    cloud.newCabinet('POST', `${kind}/:id/settings`, (exchange) => sendSettings(cloud, exchange), onlyV3);
  }
  cloud.stream('sse/objects/list/light', (stream) => streamAll(stream, 'all'), onlyV3);
  cloud.stream('sse/devices/power-network', (stream) => streamAll(stream, 'devices', { sendsDeletions: true }), onlyV3);
  cloud.stream('sse/objects/search', streamSearch, onlyV3);
  cloud.newCabinet('PUT', 'objects/search/add', (exchange) => extendSearch(cloud, exchange), onlyV3);
  cloud.newCabinet('GET', 'objects/attention', ({ user }) => ({ objects: objectsWithProblems(user.home) }), onlyV3);
  // Sent once, with no watch behind it.
  cloud.stream('sse/commands/:id/scan_wifi', (stream) => stream.send('create', { list: visibleNetworks }), onlyV3);
}

/**
 * The settings go out through the stream, while the answer itself is empty. The object needn't
 * have been sent in that stream before. If both the stream and the object are unknown, the stream
 * is reported.
 */
function sendSettings(cloud: Cloud, { user, id, params }: Exchange) {
  allowOnly(params, 'subscription_hash');
  const stream = cloud.streams.byHash(params.subscription_hash);
  const object = user.home.objects.get(id);
  if (!stream || !object) return refuse(stream ? 'objectNotFound' : 'unknownStream');
  stream.send('settings', { settings: object.settings });
  return {};
}

function streamList(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { params } = stream.exchange;
  checkV3Query(params);
  // Kept as a function because the watcher needs to select again, with the same filter, after each
  // event that can change the list.
  const selectObjects = () => select(home, kind, v4FilterOf(params), params);
  const matches = selectObjects();
  const { pageItems, pagination } = pageOf(matches, params, 40);
  sendObjects(stream, 'create', pageItems, { pagination });
  return streamChanges(stream, selectObjects, matches);
}

/** Streams a tree: first the top objects, then those below unfolded ones. */
function streamHierarchy(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  checkV3Query(stream.exchange.params);
  // Only top objects count as entering or leaving this list. Those further down are left to
  // `streamUnfolded`.
  const selectTop = () => treeOf(home, kind, v4FilterOf(stream.exchange.params)).top;
  const top = selectTop();
  sendObjects(stream, 'create', top);
  // Both watch the same events. Whichever handles a removal first takes the id out of `sentIds`,
  // so the other doesn't send it a second time.
  const unsubscribers = [streamChanges(stream, selectTop, top), streamUnfolded(stream, kind)];
  return () => unsubscribers.forEach((end) => end());
}

/** Streams new and removed objects below the unfolded ones. */
function streamUnfolded(stream: Stream, kind: Kind) {
  return stream.user.home.watch((event) => {
    if (event.type === 'add') {
      const { object } = event;
      // A new object below a node that is still folded isn't sent; it comes with the others when
      // the client unfolds that node.
      if (kindOf(object) === kind && stream.unfoldedIds.has(Number(object.parent_id)))
        sendObjects(stream, 'add', [object]);
    } else if (event.type === 'remove' && stream.sentIds.delete(event.id))
      stream.send('update', { updates: [{ jsonpath: '', operation: 'delete', key: event.id }] });
  });
}

function unfoldNode(cloud: Cloud, { user, params, request }: Exchange, kind: Kind) {
  // The hash comes in a header here, whereas `sendSettings` takes it from a parameter.
  const stream = cloud.streams.byHash(request.headers.get('subscription-hash'));
  if (!stream) return refuse('unknownStream');
  allowOnly(params, 'parent_id');
  if (typeof params.parent_id !== 'string') return refuse('invalidParameters');
  // Uses the filter with which the stream was opened, not the parameters of this request, so the
  // children fit the tree that the client already has.
  const { childrenOf } = treeOf(user.home, kind, v4FilterOf(stream.exchange.params));
  // A node without children still gives an `add`, with no objects in it. Noting the id afterwards
  // makes `streamUnfolded` send children that appear later.
  sendObjects(stream, 'add', childrenOf.get(Number(params.parent_id)) ?? []);
  stream.unfoldedIds.add(Number(params.parent_id));
  return {};
}

/** Streams all objects of the account, or all devices. */
function streamAll(stream: Stream, domain: Domain, options?: ChangeOptions) {
  const selectObjects = () => select(stream.user.home, domain, {});
  const matches = selectObjects();
  sendObjects(stream, 'create', matches);
  return streamChanges(stream, selectObjects, matches, options);
}

/** Streams the first objects and their running commands. The client asks for the others. */
function streamSearch(stream: Stream) {
  const { home } = stream.user;
  const selectObjects = () => select(home, 'all', {});
  const matches = selectObjects();
  // `size` takes the place of `per_page`, with 1000 if the client gives none.
  const { pageItems, pagination } = pageOf(matches, { per_page: stream.exchange.params.size ?? 1000 });
  sendObjects(stream, 'create', pageItems, { pagination, ...runningCommands(home, pageItems) });
  const unsubscribers = [
    streamChanges(stream, selectObjects, matches),
    home.watch((event) => {
      // An `add` event carries an object and no id of its own, so it is ruled out first. Commands
      // of objects that the client hasn't received yet aren't sent.
      const running = event.type !== 'add' && stream.sentIds.has(event.id) && runningEvent(home, event);
      if (running) stream.send(...running);
    }),
  ];
  return () => unsubscribers.forEach((end) => end());
}

function extendSearch(cloud: Cloud, { user, params, request }: Exchange) {
  const stream = cloud.streams.byHash(request.headers.get('subscription-hash'));
  if (!stream) return refuse('unknownStream');
  allowOnly(params, 'cursor', 'limit');
  if (!Number.isInteger(params.cursor) || !Number.isInteger(params.limit)) return refuse('invalidParameters');
  // The cursor is a position in the whole selection: cursor 1000 with limit 500 gives the
  // positions 1000 to 1499. Past the end, nothing goes into the stream and the handler returns
  // undefined, not an empty map.
  const cursor = Number(params.cursor);
  const nextObjects = select(user.home, 'all', {}).slice(cursor, cursor + Number(params.limit));
  if (!nextObjects.length) return undefined;
  sendObjects(stream, 'add', nextObjects);
  return {};
}

interface ChangeOptions {
  /** Whether deleted objects come as an event of their own, and entries name their collection. */
  sendsDeletions?: boolean;
}

/**
 * Streams changes of the objects that have been sent, and which objects enter or leave their list.
 * @param matches all objects of the list, also those of later pages, which are sent on request
 */
function streamChanges(
  stream: Stream,
  selectObjects: () => JsonMap[],
  matches: JsonMap[],
  { sendsDeletions = false }: ChangeOptions = {},
) {
  const { sentIds } = stream;
  // Holds every object of the list, while `sentIds` holds those that the client has. The
  // difference is the later pages, whose objects must not be taken for new ones.
  let listedIds = new Set(matches.map(idOf));
  // What the filter and the query depend on. An event that touches none of it can't change the
  // list, which saves selecting again.
  const members = membersRead(v4FilterOf(stream.exchange.params), stream.exchange.params);
  // Spreading `false` adds nothing, so `instance` is there only if deletions are sent.
  const entry = { ...(sendsDeletions && { instance: { root: 'objects' } }), jsonpath: '' };

  return stream.user.home.watch((event) => {
    if (event.type === 'update' && sentIds.has(event.id)) {
      // Objects were sent without their settings, so changes to these are left out too. The path
      // may begin with `$.` or not: 'settings.horn' and '$.settings' are dropped, but
      // 'settingsDate' would pass, as `\b` asks for the end of the word.
      const visibleUpdates = event.updates.filter(({ jsonpath }) => !/^(\$\.)?settings\b/.test(String(jsonpath)));
      if (visibleUpdates.length) stream.send('update', { updates: updateEntries(event.id, visibleUpdates) });
    }
    // Reached after an update has been sent as well, since the same change can also move the
    // object into or out of the list.
    if (!canChangeLists(event, members)) return;
    // Taking the id out of `sentIds` here also keeps the object from being sent below as an entry
    // that has left.
    if (sendsDeletions && event.type === 'remove' && sentIds.delete(event.id))
      stream.send('delete', { objects: [event.id] });

    const objects = selectObjects();
    const ids = new Set(objects.map(idOf));
    // If the list was 1, 2, 3 and is now 2, 3, 4, then 4 is added and 1 is removed. The removal is
    // sent only if the client had received 1.
    const added = objects.filter((object) => !listedIds.has(idOf(object)));
    const removedIds = [...listedIds].filter((id) => !ids.has(id) && sentIds.has(id));
    // Must happen before the return below. Otherwise an object that left without ever being sent
    // would still count as listed, and its return would go unnoticed.
    listedIds = ids;
    if (!added.length && !removedIds.length) return;
    // From here on, changes of added objects are followed, and those of removed ones no longer
    // are.
    for (const object of added) sentIds.add(idOf(object));
    for (const id of removedIds) sentIds.delete(id);
    stream.send('update', {
      updates: [
        ...added.map((object) => ({ ...entry, operation: 'add', key: object.id, value: withoutSettings(object) })),
        ...removedIds.map((id) => ({ ...entry, operation: 'delete', key: id })),
      ],
    });
  });
}

/** Objects that need attention, and their systems without a state, whose names the app shows. */
function objectsWithProblems(home: Home) {
  const matches = select(home, 'all', { attention: true });
  const systems = matches.map((object) => home.systemOf(object)).filter((system) => system !== undefined);
  const systemNames = systems.map(({ id, name, type }) => ({ id, name, type }) as JsonMap);
  // In a map the later entry wins, so a system that needs attention itself keeps all its members
  // but the settings, and not only id, name and type. Several objects of one system share a single
  // entry.
  return new Map([...byId(systemNames), ...byId(matches.map(withoutSettings))]);
}

/** Streams the counts of filters. An update only says that they have changed. */
function streamFilters(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const currentState = () => {
    const filters = filtersOf(home, kind);
    return { filters, objects: byId(filters.systems.map((id) => home.objects.get(id)!)) };
  };
  stream.send('create', currentState());
  let lastFilters = JSON.stringify(currentState().filters);
  return home.watch((event) => {
    // An event that can't affect the counts keeps the former text, so the comparison below finds
    // no change and nothing is counted again.
    const filters = canChangeLists(event, countedMembers) ? JSON.stringify(filtersOf(home, kind)) : lastFilters;
    if (filters !== lastFilters) stream.send('update', {});
    lastFilters = filters;
  });
}

/** Streams one object with its related objects. */
function streamObject(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { id } = stream.exchange;
  const object = home.objects.get(id);
  // An object of another kind is refused just like a missing one.
  if (!object || kindOf(object) !== kind) throw refuse('objectNotFound');
  // Includes the object itself. This is worked out only once: an object that is added later joins
  // the stream only as a direct child.
  const related = relatedTo(home, object);
  sendObjects(stream, 'create', related, runningCommands(home, related));
  return home.watch((event) => sendObjectEvent(stream, event));
}

/** Running commands and processes of these objects. */
function runningCommands({ commands, processes }: Home, objects: JsonMap[]) {
  const ids = new Set(objects.map(idOf));
  // Keeps the keys of commands and processes, and drops the entries whose `object_id` isn't among
  // the given objects.
  const ofObjects = (all: ReadonlyMap<string, AnswerMap>) =>
    new Map([...all].filter(([, { object_id }]) => ids.has(Number(object_id))));
  return { commands: ofObjects(commands), processes: ofObjects(processes) };
}

function sendObjectEvent(stream: Stream, event: HomeEvent) {
  if (event.type === 'add') {
    if (event.object.parent_id === stream.exchange.id) sendObjects(stream, 'add', [event.object]);
  } else if (stream.sentIds.has(event.id)) {
    // Sends the updates unfiltered, with changes of settings, unlike `streamChanges`.
    if (event.type === 'update') stream.send('update', { updates: updateEntries(event.id, event.updates) });
    const running = runningEvent(stream.user.home, event);
    if (running) stream.send(...running);
  }
}

/** The object, its system, parent and children, and those that its readings and settings name by id. */
function relatedTo(home: Home, object: JsonMap): JsonMap[] {
  // Ids that the object lacks come in as undefined, which matches no object.
  const relatedIds = new Set<Json | undefined>([object.id, object.system_id, object.parent_id]);
  const { children } = isJsonMap(object.dashboard) ? object.dashboard : {};
  if (Array.isArray(children)) for (const id of children) relatedIds.add(id);
  // The catalog tells, by the type of the object, which of its settings refer to other objects.
  const settings = catalog.view(Number(object.type), settingsSections).flatMap(({ groups }) => groups.flat());
  // Such a setting holds one id or a list. Wrapping and flattening makes a list of both: 33
  // becomes [33], and [33, 27] stays as it is.
  for (const { control } of settings)
    if (control.kind === 'object' || control.kind === 'objects')
      for (const id of [valueIn(object, control.path)].flat()) relatedIds.add(id);
  // Goes through the home's objects, so ids without an object drop out and none comes twice. The
  // test of `parent_id` adds children that the dashboard doesn't list.
  return [...home.objects.values()].filter((other) => relatedIds.has(other.id) || other.parent_id === object.id);
}
