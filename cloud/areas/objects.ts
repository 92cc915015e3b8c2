import type { JsonMap } from '../../src/core/json/json';
import type { PatchOperation } from '../../src/core/json/patches';
import { refuse } from '../answers';
import type { AnswerMap } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import type { Home, HomeEvent } from '../home';
import { selectObjects } from '../selection';
import type { Stream } from '../streams';

type Kind = 'devices' | 'programs';
const kinds: Kind[] = ['devices', 'programs'];

export const kindOf = (object: JsonMap): Kind => (((Number(object.type) >> 24) & 3) === 2 ? 'programs' : 'devices');
const isSystem = (object: JsonMap) => Number(object.type) >> 12 === 0x1001;

const byId = (objects: JsonMap[]) => new Map(objects.map((object) => [Number(object.id), object]));
const entriesFor = (id: number, updates: PatchOperation[]): AnswerMap[] =>
  updates.map((update) => ({ instance: { root: 'objects', id }, operation: 'update', ...update }));

/** Only these commands have a limit of the server's own. */
const limited = new Set([0, 15, 20, 23, 34, 35, 39, 40, 41, 44, 45, 47, 48]);

export function objects(cloud: Cloud) {
  for (const kind of kinds) {
    cloud.stream(`sse/${kind}/list`, (stream) => followList(stream, kind), { version: 'v3' });
    cloud.stream(`sse/${kind}/hierarchy`, (stream) => followHierarchy(stream, kind), { version: 'v3' });
    cloud.stream(`sse/${kind}/:id`, (stream) => followObject(stream, kind), { version: 'v3' });

    cloud.newCabinet(
      'POST',
      `${kind}/:id/settings`,
      ({ user, id, params }) => {
        const stream = cloud.streams.byHash(params.subscription_hash);
        if (!stream) return refuse(5021);
        const object = user.home.objects.get(id);
        if (!object) return refuse(5011);
        stream.send('settings', { settings: object.settings });
        return {};
      },
      { version: 'v3' },
    );
    cloud.newCabinet('POST', `${kind}/:id/command`, (exchange) => takeCommand(cloud, exchange, kind));
  }
}

function takeCommand(cloud: Cloud, { user, id, params }: Exchange, kind: Kind) {
  const object = user.home.objects.get(id);
  if (!object || kindOf(object) !== kind) return refuse(5011);
  const { command, payload = {}, timeout, ...others } = params;
  const isPayload = typeof payload === 'object' && payload !== null && !Array.isArray(payload);
  if (typeof command !== 'number' || !Number.isInteger(command) || !isPayload || Object.keys(others).length)
    return refuse(1001);
  if ((params.payload && !Object.keys(payload).length) || timeout !== (limited.has(command) ? 60 : undefined))
    return refuse(1001);
  if (user.home.statusOf(user.home.systemOf(object)) === 19) return refuse(5023);
  const order = { objectId: id, code: command, payload };
  cloud.accept(user, order);
  return { command_id: user.home.order(order) };
}

function followList(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { params } = stream.exchange;
  const found = selectObjects(home, kind, params);
  const size = Number(params.per_page ?? 40);
  const page = Number(params.page ?? 1);
  const shown = found.slice((page - 1) * size, page * size);
  stream.send('create', {
    objects: byId(shown.map(withoutSettings)),
    pagination: { pages: { current: page, quantity: Math.max(1, Math.ceil(found.length / size)) } },
  });
  const ids = new Set(shown.map((object) => Number(object.id)));
  return home.watch((event) => {
    if (event.type === 'add' && selectObjects(home, kind, params).includes(event.object))
      ids.add(Number(event.object.id));
    sendToList(stream, ids, event);
  });
}

/** The systems and what lies directly on top; more comes when a node is opened. */
function followHierarchy(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const top = [...home.objects.values()].filter((object) => isSystem(object) && hasBelow(home, object, kind));
  stream.send('create', { objects: byId(top.map(withoutSettings)) });
  const ids = new Set(top.map((object) => Number(object.id)));
  return home.watch((event) => sendToList(stream, ids, event));
}

const hasBelow = (home: Home, system: JsonMap, kind: Kind) =>
  kind === 'devices' ||
  [...home.objects.values()].some((object) => object.system_id === system.id && kindOf(object) === kind);

/** The list's members change by path; one that enters or leaves is an entry without an object of its own. */
function sendToList(stream: Stream, ids: Set<number>, event: HomeEvent) {
  if (event.type === 'update' && ids.has(event.id)) {
    const seen = event.updates.filter(({ jsonpath }) => !/^(\$\.)?settings\b/.test(String(jsonpath)));
    if (seen.length) stream.send('update', { updates: entriesFor(event.id, seen) });
  }
  if (event.type === 'add' && ids.has(Number(event.object.id)))
    stream.send('update', {
      updates: [{ jsonpath: '', operation: 'add', key: event.object.id, value: withoutSettings(event.object) }],
    });
  if (event.type === 'remove' && ids.delete(event.id))
    stream.send('update', { updates: [{ jsonpath: '', operation: 'delete', key: event.id }] });
}

function withoutSettings(object: JsonMap): JsonMap {
  const { settings, ...rest } = object;
  return settings === undefined ? object : rest;
}

/** One object with those it is related to. */
function followObject(stream: Stream, kind: Kind) {
  const { home } = stream.user;
  const { id } = stream.exchange;
  const object = home.objects.get(id);
  if (!object || kindOf(object) !== kind) throw refuse(5011);
  const related = [...home.objects.values()].filter(
    (other) =>
      other === object || other.id === object.system_id || other.parent_id === id || other.id === object.parent_id,
  );
  const ids = new Set(related.map((other) => Number(other.id)));
  stream.send('create', { objects: byId(related.map(withoutSettings)), commands: {}, processes: {} });
  return home.watch((event) => {
    if (event.type === 'add' && event.object.parent_id === id) {
      ids.add(Number(event.object.id));
      stream.send('add', { objects: byId([withoutSettings(event.object)]) });
    }
    if (!('id' in event) || !ids.has(event.id)) return;
    if (event.type === 'update') stream.send('update', { updates: entriesFor(event.id, event.updates) });
    if (event.type === 'started')
      stream.send('update', {
        commands: { [event.command]: { object_id: event.id, data: entriesFor(event.id, event.updates) } },
      });
    if (event.type === 'finished') stream.send('delete', { commands: { [event.command]: { code: event.code } } });
  });
}
