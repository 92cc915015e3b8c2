import { historyLength, type HistoryTime, toControllerTime } from '../../../core/charts/old/oldHistory';
import type { HistoryQuery } from '../../../core/lists/old/oldLists';
import { isKind } from '../../../core/model/kinds';
import { momentAt } from '../../../core/model/moments';
import type { ObjectRecord } from '../../../core/model/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/objectHolder';
import { displayOffset } from '../../../core/texts/displayTime';

/** The events in a controller's history: its own, by the cloud's codes, and those of some devices. */
export interface HistoryFilters {
  callSms: readonly number[];
  mail: readonly number[];
  systemEvent: readonly number[];
  devices: readonly ObjectRecord[];
}

export const allEvents: HistoryFilters = { callSms: [1, 2, 3, 4], mail: [1], systemEvent: [1, 2], devices: [] };

/** Whose events to request. */
export function subjectOf(holder: ObjectHolder, filters?: HistoryFilters): Omit<HistoryQuery, 'from' | 'to'> {
  const { id, record } = holder;
  if (isKind(record, 'programme')) return { programId: id };
  const systemId = record.systemId ?? (isKind(record, 'system') ? id : undefined);
  if (!isKind(record, 'system')) return { systemId, deviceIds: holder.channels.map((channel) => channel.id) };
  if (!filters) return { systemId };
  const { devices, ...codes } = filters;
  const [callSms, mail, systemEvent] = [codes.callSms, codes.mail, codes.systemEvent].map((list) => [...list]);
  return { systemId, callSms, mail, systemEvent, deviceIds: devices.length ? devices.map(({ id }) => id) : undefined };
}

/** The connection status of a controller that is offline. */
const disconnected = 0;

/** How old the clock in a record may be. */
const maxClockAge = 60_000;

/** The latest time that the cloud can have events for, by the controller's clock. */
function latestOf({ json, connectionStatus }: ObjectRecord): number {
  const now = new Date();
  const clock = maxClockAge + (momentAt('system_time', json) ?? toControllerTime(now));
  const lastContact = connectionStatus === disconnected && momentAt('system_connection_time', json);
  return lastContact ? clock - (now.getTime() - lastContact) : clock;
}

/**
 * Events have the local time of the controller's clock, written as if it were UTC. Picked times mean that clock too,
 * regardless of the time zone that the app shows.
 */
export function windowOf(record: ObjectRecord, time: HistoryTime): { from: Date; to: Date } {
  if ('from' in time) {
    const [from, to] = [time.from, time.to].map((moment) => new Date(moment.getTime() + displayOffset()));
    return { from: from!, to: to! };
  }
  const to = latestOf(record);
  return { from: new Date(to - historyLength(time.scale)), to: new Date(to) };
}
