import { isJsonMap, type JsonMap } from '../../src/core/json/json';
import { readJsonPath } from '../../src/core/json/read';
import { syncing } from '../../src/core/model/systemStatus';
import { allowOnly, idsIn, refuse } from '../answers';
import type { Cloud, Exchange } from '../cloud';
import { isSystem, type Kind, kindOf, kinds, statusOf } from '../selection';
import type { Stream } from '../streams';
import { endRefusedSharing } from './people';

/** The permission to view an object without changing it. */
const viewOnly = 1;
/** Commands that need a timeout of 60 seconds; all others have none. */
const commandsWithTimeout = new Set([0, 15, 20, 23, 34, 35, 39, 40, 41, 44, 45, 47, 48]);

/** Commands to objects, and changes in the cloud itself, such as favourites. */
export function objects(cloud: Cloud) {
  for (const kind of kinds) {
    cloud.newCabinet('POST', `${kind}/:id/command`, (exchange) => handleCommand(cloud, exchange, kind));
    cloud.newCabinet('PATCH', `${kind}/order`, moveObject);
  }
  cloud.newCabinet('POST', 'commands/:id', (exchange) => handleCommand(cloud, exchange, 'devices', true));

  for (const [path, member] of [
    ['favorites', 'favorite'],
    ['hidden', 'hidden'],
  ] as const)
    cloud.newCabinet('PUT', `objects/${path}`, ({ user, params }) => {
      allowOnly(params, 'ids', 'status');
      const ids = idsIn(params.ids);
      if (typeof params.status !== 'boolean') return refuse('invalidParameters');
      if (!ids.every((id) => user.home.objects.has(id))) return refuse('objectNotFound');
      for (const id of ids) user.home.set(id, member, params.status);
      return {};
    });
  cloud.newCabinet('DELETE', 'objects', ({ user, params }) => {
    const { home } = user;
    allowOnly(params, 'ids');
    const ids = idsIn(params.ids);
    // Own controllers are removed by "devices/delete_system"
    const isRemovable = (object?: JsonMap) => object && (!isSystem(object) || home.ownerOf(object) !== undefined);
    if (!ids.every((id) => isRemovable(home.objects.get(id)))) return refuse('objectNotFound');
    for (const id of ids) home.remove(id);
    endRefusedSharing(cloud, user);
    return {};
  });
  cloud.newCabinet('POST', 'devices/delete_system', ({ user, params }) => {
    allowOnly(params, 'id');
    const system = user.home.objects.get(Number(params.id));
    if (!system || !isSystem(system)) return refuse('objectNotFound');
    user.home.remove(Number(system.id));
    endRefusedSharing(cloud, user);
    return {};
  });
}

function handleCommand(cloud: Cloud, { user, id, params, request }: Exchange, kind: Kind, isForSystem = false) {
  const object = user.home.objects.get(id);
  if (!object || kindOf(object) !== kind || (isForSystem && !isSystem(object))) return refuse('objectNotFound');
  const { code, payload, streamHash } = commandIn(params, isForSystem && request.url.includes('/api/v3/'));
  if (!user.home.acceptsPayload(code, payload)) return refuse('invalidData');
  if (readJsonPath(['access', 'permission'], object, 'integer') === viewOnly) return refuse('noPermission');
  if (statusOf(user.home.systemOf(object)) === syncing) return refuse('systemSyncing');
  const answer = user.home.runCommand({ objectId: id, code, payload });
  const stream = cloud.streams.byHash(streamHash);
  if (stream) sendResult(stream, answer.command_id);
  return answer;
}

/** Reads a command. On v3, a command to a system needs no timeout, and can name the stream for its result. */
function commandIn({ command, payload, timeout, ctx, ...unknownParams }: JsonMap, isV3ForSystem: boolean) {
  const streamHash = isJsonMap(ctx) ? ctx.channel_name : undefined;
  const isContextValid = ctx === undefined || (isV3ForSystem && typeof streamHash === 'string');
  const isPayloadValid = payload === undefined || (isJsonMap(payload) && Object.keys(payload).length > 0);
  if (!isContextValid || !isPayloadValid || Object.keys(unknownParams).length) throw refuse('invalidParameters');
  if (typeof command !== 'number' || !Number.isInteger(command)) throw refuse('invalidParameters');
  const expectedTimeout = commandsWithTimeout.has(command) ? 60 : undefined;
  const canOmitTimeout = isV3ForSystem && timeout === undefined;
  if (timeout !== expectedTimeout && !canOmitTimeout) throw refuse('invalidParameters');
  return { code: command, payload: isJsonMap(payload) ? payload : {}, streamHash };
}

/** Sends the result of a v3 command on the stream that the command named. */
function sendResult(stream: Stream, command: string | undefined) {
  const unwatch = stream.user.home.watch((event) => {
    if (event.type !== 'commandFinished' || event.command !== command) return;
    stream.send('state', { code: event.code });
    unwatch();
  });
  stream.whenClosed(unwatch);
}

/** Moves an object to its sibling's place with this order; those in between move up or down. */
function moveObject({ user, params }: Exchange) {
  allowOnly(params, 'object_id', 'order');
  const { home } = user;
  const object = home.objects.get(Number(params.object_id));
  if (!object) return refuse('objectNotFound');
  const siblings = [...home.objects.values()]
    .filter((other) => other.parent_id === object.parent_id && kindOf(other) === kindOf(object))
    .sort((a, b) => Number(a.order) - Number(b.order));
  const orders = siblings.map(({ order }) => order!);
  const position = orders.indexOf(params.order!);
  if (position < 0) return refuse('invalidData');
  siblings.splice(siblings.indexOf(object), 1);
  siblings.splice(position, 0, object);
  siblings.forEach((sibling, index) => {
    if (sibling.order !== orders[index]) home.set(Number(sibling.id), 'order', orders[index]!);
  });
  return {};
}
