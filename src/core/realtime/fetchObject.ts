import type { Access } from '../api/access';
import { httpStatusFailure, isNotFound, notFound } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { JsonMap } from '../json/json';
import { parseCloudJson } from '../json/order';
import { readJsonPath } from '../json/read';
import { deepCopyJson } from '../json/write';
import { deviceKind, type ObjectKind, programmeKind } from '../model/typeCode';
import { StaleAnswer, Turns } from '../turns';
import { withAnswerLimit, type Streams } from './eventStream';
import { cardFields, type LiveSessions, type LiveSession } from './liveSession';

export interface FetchServices {
  access: Access;
  newCabinet: Pick<NewCabinetClient, 'version'>;
  streams: Streams;
  live: LiveSessions;
}

const pauseBetweenKinds = 5_000;

/**
 * Loads one object. The cloud has no request for that, so the object's stream is opened and closed again.
 * @param kind if missing, both kinds are tried
 */
export async function fetchObject(
  { access, newCabinet, streams, live }: FetchServices,
  id: number,
  kind?: ObjectKind,
  limitMs = 30_000,
): Promise<JsonMap> {
  if (newCabinet.version === 'v4') return fetchFromChannel(live.session(), id, limitMs);
  if (kind !== undefined) return fetchFromStream(streams, id, kind, limitMs);
  const turn = new Turns(() => access.epoch).next();
  try {
    return await fetchFromStream(streams, id, deviceKind, limitMs);
  } catch (failure) {
    if (!isNotFound(failure)) throw failure;
  }
  await new Promise((resolve) => setTimeout(resolve, pauseBetweenKinds));
  if (turn.isOver) throw new StaleAnswer();
  return fetchFromStream(streams, id, programmeKind, limitMs);
}

async function fetchFromStream(streams: Streams, id: number, kind: ObjectKind, limitMs: number): Promise<JsonMap> {
  const stream = streams.open(`sse/${kind === programmeKind ? 'programs' : 'devices'}/${id}/`);
  const objectData = new Promise<JsonMap>((resolve, reject) => {
    stream.follow({
      event: ({ type, data }) => {
        if (type !== 'create' || !data) return;
        try {
          const object = readJsonPath(['objects', String(id)], parseCloudJson(data), 'map');
          if (object) resolve(object);
          else reject(httpStatusFailure(404, { error: notFound }));
        } catch (failure) {
          reject(failure);
        }
      },
      failure: reject,
      end: () => reject(new StaleAnswer()),
    });
  });
  try {
    return await withAnswerLimit(objectData, limitMs);
  } finally {
    stream.stop();
  }
}

async function fetchFromChannel(session: LiveSession, id: number, limitMs: number): Promise<JsonMap> {
  const channel = session.openChannel();
  const { documents } = channel;
  let stopListening = () => {};
  const objectData = new Promise<JsonMap>((resolve, reject) => {
    const readDocument = () => {
      const object = documents.get(id);
      if (documents.isMissing(id)) reject(httpStatusFailure(404, { error: notFound }));
      else if (object?.name !== undefined && object.type !== undefined) resolve(deepCopyJson(object));
    };
    stopListening = documents.onChange(readDocument);
    channel.onFailure(reject);
    channel.watch([id], cardFields).then(readDocument, reject);
  });
  try {
    return await withAnswerLimit(objectData, limitMs);
  } finally {
    stopListening();
    channel.close();
  }
}
