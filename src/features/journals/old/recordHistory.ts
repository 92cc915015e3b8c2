import { historyLength, type HistoryTime, toControllerTime } from '../../../core/charts/old/oldHistory';
import type { HistoryQuery } from '../../../core/lists/old/oldLists';
import { momentAt } from '../../../core/model/moments';
import { isKind } from '../../../core/model/old/kinds';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';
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
  if (!isKind(record, 'system'))
    return { systemId: record.systemId, deviceIds: holder.channels.map((channel) => channel.id) };
  const systemId = record.systemId ?? id;
  if (!filters) return { systemId };
  const { callSms, mail, systemEvent, devices } = filters;
  return {
    systemId,
    callSms: [...callSms],
    mail: [...mail],
    systemEvent: [...systemEvent],
    deviceIds: devices.length ? devices.map((device) => device.id) : undefined,
  };
}

/** The connection status of a controller that is offline. */
const disconnected = 0;

/** How old the clock in a record may be. */
const maxClockAge = 60_000;

/** The latest time that the cloud can have events for, by the controller's clock. */
function latestOf({ json, connectionStatus }: ObjectRecord): number {
  const now = new Date();
  const clock = momentAt('system_time', json) ?? toControllerTime(now);
  const lastContact = connectionStatus === disconnected ? momentAt('system_connection_time', json) : undefined;
  const offlineTime = lastContact ? now.getTime() - lastContact : 0;
  return clock + maxClockAge - offlineTime;
}

/**
 * Events have the local time of the controller's clock, written as if it were UTC. Picked times mean that clock too,
 * regardless of the time zone that the app shows.
 */
export function windowOf(record: ObjectRecord, time: HistoryTime): { from: Date; to: Date } {
  const byControllerClock = (moment: Date) => new Date(moment.getTime() + displayOffset());
  if ('from' in time) return { from: byControllerClock(time.from), to: byControllerClock(time.to) };
  const to = latestOf(record);
  return { from: new Date(to - historyLength(time.scale)), to: new Date(to) };
}
