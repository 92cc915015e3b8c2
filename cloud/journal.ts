import type { Json, JsonMap } from '../src/core/json/json';
import type { Account } from './accounts';
import { personOf } from './areas/people';
import { hasReading, linesOf } from './habits';
import { isSystem } from './selection';

const hour = 3600;
const eventInterval = 3 * hour;

/** An event of the journal. Its text has placeholders for the values in "payload". */
export interface JournalEvent {
  [key: string]: Json;
  /** In seconds. */
  created_at: number;
  event_code: number;
  text: string;
  object: JsonMap;
  initiator: JsonMap;
  payload: JsonMap;
}
type Details = Pick<JournalEvent, 'event_code' | 'text' | 'initiator' | 'payload'>;

const isSwitch = ({ type }: JsonMap) => [0x1014, 0x1016, 0x1017].includes(Number(type) >> 12);
const relayOn = 5;
const valveOpen = 11;
const units: Readonly<Record<number, string>> = { 0x100b: 'bar', 0x100c: '°C', 0x100d: '%', 0x1018: 'kW' };
const admin: JsonMap = { admin: { email: 'support@home.test', name: 'Support' } };

/** Sample changes of settings. Each line has placeholders of its own. */
const changedSettings: JsonMap[] = [
  { text: 'Name: {name}', payload: { name: 'Ann &amp; Otto’s room' } },
  { text: 'Colour: {color}', payload: { color: '0B7a4c', is_color: true } },
  { text: 'Sensors: {object_name}', payload: { objects: [{ object_name: 'Hall' }, { object_name: 'Street' }] } },
  { text: 'Keys: {object_name}', payload: { objects_names: 'Ann’s key, Otto’s key' } },
  { text: 'Alarm below {min} °C', payload: { min: 5 } },
];

const ownerOf = ({ id, email }: Account): JsonMap => ({
  user: { id, email, name: email.split('@')[0]!, alias: '' },
});

/** A sample event, caused by the object itself, a person or the support. */
function sampleEvent(user: Account, object: JsonMap, count: number, time: number): Details {
  const own = ownerOf(user);
  const system = user.home.systemOf(object);
  const itself: JsonMap = { system: { serial_number: system?.serial_number ?? '', name: system?.name ?? '' } };
  const friend = personOf(user, 'friends', 501);
  const technician = personOf(user, 'tech', 601);
  const event = (code: number, text: string, initiator: JsonMap, payload: JsonMap = {}): Details => ({
    event_code: code,
    text,
    initiator,
    payload: { object: { name: object.name ?? '' }, ...payload },
  });

  if (isSystem(object))
    return [
      () => event(11, 'No connection with {object}', itself),
      () => event(12, '{object} is online again', itself),
      () => event(31, '{object} has new firmware, {version}', admin, { version: '4.2.1' }),
      () => event(41, '{user} may use {object}', own, friend ? { user: friend } : {}),
    ][count % 4]!();
  if (count % 5 === 0) {
    const initiator = technician && count % 2 ? { technician } : own;
    const params = changedSettings.slice(count % 3, (count % 3) + 3);
    return event(32, 'Settings of {object}:\n{params}', initiator, { params });
  }
  const line = linesOf(object).find((one) => one > 1 && hasReading(object, one));
  const level = line === undefined ? undefined : user.home.past.valueAt(object, line, 1000 * time);
  if (level === undefined) return event(52, '{object}: {state}', itself, { state: count % 2 ? 'normal' : 'attention' });
  return event(51, '{object}: {level} {unit}', itself, { level, unit: units[Number(object.type) >> 12] ?? '°C' });
}

/** An event for each time that a lamp, a socket or a valve was switched, as in its chart. */
function switchings(user: Account, object: JsonMap, from: number, to: number): (Details & { created_at: number })[] {
  const { past } = user.home;
  const friend = personOf(user, 'friends', 501);
  const isNew = new Set(past.newStates(object, 1000 * from, 1000 * to));
  const known = past.spans(object, 1000 * from, 1000 * to).filter(({ value }) => value !== undefined);
  return known.flatMap(({ from: time, value }, at) => {
    if (at === 0 || known[at - 1]!.value === value) return [];
    const initiator = friend && at % 4 === 0 && !isNew.has(time) ? { user: friend } : ownerOf(user);
    const isOn = value === relayOn || value === valveOpen;
    return {
      created_at: Math.floor(time / 1000),
      event_code: isOn ? 21 : 22,
      text: '{OBJECT}: {state}',
      initiator,
      payload: { object: { name: object.name ?? '' }, state: isOn ? 'on' : 'off' },
    };
  });
}

/** The events of these objects within a time (in seconds), newest first. */
export function journalOf(user: Account, objects: readonly JsonMap[], from: number, to: number): JournalEvent[] {
  const events = objects.flatMap((object) => {
    const id = Number(object.id);
    const about = { id, name: object.name ?? '', type: object.type ?? 0, serial_number: object.serial_number ?? '' };
    if (isSwitch(object)) return switchings(user, object, from, to).map((told) => ({ ...told, object: about }));
    const found: JournalEvent[] = [];
    const shift = (id * 7919) % eventInterval;
    for (let count = Math.ceil((from - shift) / eventInterval); count * eventInterval + shift <= to; count++) {
      const time = count * eventInterval + shift;
      found.push({ created_at: time, ...sampleEvent(user, object, count + id, time), object: about });
    }
    return found;
  });
  return events.toSorted((one, other) => other.created_at - one.created_at);
}

/** Whether a friend or technician caused an event, by their user id or membership id. */
export const isBy = ({ initiator }: JournalEvent, kind: 'user' | 'technician', id: number) =>
  [(initiator[kind] as JsonMap | undefined)?.id, (initiator[kind] as JsonMap | undefined)?.member_id].includes(id);
