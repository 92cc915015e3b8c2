/*
 * Builds the journal of an account on request, without storing any events. Objects that switch get
 * their events from the recorded or simulated history behind their charts, while other objects get
 * sample events at fixed three-hour steps. Both ways yield the details of an event, to which
 * journalOf adds the object before it sorts everything by time. Times are in seconds here, but the
 * history in user.home.past works in milliseconds, so each call to it converts.
 */
import type { Json, JsonMap } from '../src/core/json/json';
import type { Account } from './accounts';
import { personOf } from './areas/people';
import { hasReading, linesOf, stateLine } from './chartLines';
import { families, familyOf, states } from './codes';
import { isSystem } from './selection';

const hour = 3600;
const eventInterval = 3 * hour;

/** An event of the journal. Its text has placeholders for the values in "payload". */
export interface JournalEvent {
  /**
   * An interface gets no implicit index signature, so this one is needed to pass an event where a
   * map of JSON values is expected.
   */
  [key: string]: Json;
  /** In seconds. */
  created_at: number;
  event_code: number;
  text: string;
  object: JsonMap;
  initiator: JsonMap;
  payload: JsonMap;
}
/**
 * What depends on the kind of event. The time and the object's own data are added by the callers.
 */
type Details = Pick<JournalEvent, 'event_code' | 'text' | 'initiator' | 'payload'>;

export const eventCodes = {
  connectionLost: 11,
  connectionRestored: 12,
  switchedOn: 21,
  switchedOff: 22,
  firmwareUpdated: 31,
  settingsChanged: 32,
  accessGranted: 41,
  readingReported: 51,
  stateReported: 52,
} as const;

/**
 * Objects of these families get events from their history. The rest get sample events.
 */
const switchFamilies: readonly number[] = [families.relay, families.socket, families.valve];
const units: Readonly<Record<number, string>> = {
  [families.pressure]: 'bar',
  [families.temperature]: '°C',
  [families.humidity]: '%',
  [families.meter]: 'kW',
};

/** The user ids of a sample friend and of a sample technician. */
const boris = 501;
const pavel = 601;
const admin: JsonMap = { admin: { email: 'support@home.test', name: 'Support' } };

/** Sample changes of settings. Each line has placeholders of its own. */
const sampleSettings: JsonMap[] = [
  { text: 'Name: {name}', payload: { name: 'Ann &amp; Otto’s room' } },
  { text: 'Colour: {color}', payload: { color: '0B7a4c', is_color: true } },
  { text: 'Sensors: {object_name}', payload: { objects: [{ object_name: 'Hall' }, { object_name: 'Street' }] } },
  { text: 'Keys: {object_name}', payload: { objects_names: 'Ann’s key, Otto’s key' } },
  { text: 'Alarm below {min} °C', payload: { min: 5 } },
];

const initiatorOf = ({ id, email }: Account): JsonMap => ({
  user: { id, email, name: email.split('@')[0]!, alias: '' },
});

/**
 * Names the object's system as the cause of an event. An object without a system still gets both
 * members, as empty strings.
 */
const controllerOf = (user: Account, object: JsonMap): JsonMap => {
  const system = user.home.systemOf(object);
  return { system: { serial_number: system?.serial_number ?? '', name: system?.name ?? '' } };
};

/**
 * Puts the object's name into the payload, as the value for the placeholder in the text. The given
 * payload is spread last, so a member called "object" in it would replace that name.
 */
const eventAbout = (
  object: JsonMap,
  code: number,
  text: string,
  initiator: JsonMap,
  payload: JsonMap = {},
): Details => ({
  event_code: code,
  text,
  initiator,
  payload: { object: { name: object.name ?? '' }, ...payload },
});

/** A sample event, caused by the object itself, a person or the support. */
function sampleEvent(user: Account, object: JsonMap, count: number, time: number): Details {
  // Systems must be handled first, as they have a cycle of four events of their own and never
  // reach the steps below.
  if (isSystem(object)) return sampleSystemEvent(user, object, count);
  if (count % 5 === 0) {
    const technician = personOf(user, 'tech', pavel);
    // Among the multiples of five, odd counts go to the technician and even ones to the account's
    // user, who also stands in when there is no technician. Count 25 gives the technician and, as
    // 25 % 3 is 1, the samples 1 to 3. The start is at most 2, so the five samples always suffice
    // for three.
    const initiator = technician && count % 2 ? { technician } : initiatorOf(user);
    const params = sampleSettings.slice(count % 3, (count % 3) + 3);
    return eventAbout(object, eventCodes.settingsChanged, 'Settings of {object}:\n{params}', initiator, { params });
  }
  const controller = controllerOf(user, object);
  // The state line holds codes rather than a measurement, so it is passed over in the search for a
  // line with a reading.
  const line = linesOf(object).find((lineNumber) => lineNumber !== stateLine && hasReading(object, lineNumber));
  const level = line === undefined ? undefined : user.home.past.valueAt(object, line, 1000 * time);
  // Reached both when the object has no line with a reading and when its history has no value at
  // this time.
  if (level === undefined) {
    const state = count % 2 ? 'normal' : 'attention';
    return eventAbout(object, eventCodes.stateReported, '{object}: {state}', controller, { state });
  }
  const unit = units[familyOf(object)] ?? '°C';
  return eventAbout(object, eventCodes.readingReported, '{object}: {level} {unit}', controller, { level, unit });
}

function sampleSystemEvent(user: Account, system: JsonMap, count: number): Details {
  const controller = controllerOf(user, system);
  switch (count % 4) {
    case 0:
      return eventAbout(system, eventCodes.connectionLost, 'No connection with {object}', controller);
    case 1:
      return eventAbout(system, eventCodes.connectionRestored, '{object} is online again', controller);
    case 2: {
      const text = '{object} has new firmware, {version}';
      return eventAbout(system, eventCodes.firmwareUpdated, text, admin, { version: '4.2.1' });
    }
    default: {
      const friend = personOf(user, 'friends', boris);
      const payload: JsonMap = friend ? { user: friend } : {};
      return eventAbout(system, eventCodes.accessGranted, '{user} may use {object}', initiatorOf(user), payload);
    }
  }
}

/** An event for each time that a lamp, a socket or a valve was switched, as in its chart. */
function switchEvents(user: Account, object: JsonMap, from: number, to: number): (Details & { created_at: number })[] {
  const { past } = user.home;
  const friend = personOf(user, 'friends', boris);
  const recordedTimes = new Set(past.recordedStateTimes(object, 1000 * from, 1000 * to));
  // Gaps are dropped before neighbours are compared, so "on, gap, on" counts as no change.
  const spans = past.spans(object, 1000 * from, 1000 * to).filter(({ value }) => value !== undefined);
  const changes = spans.map((span, index) => ({ ...span, index, before: spans[index - 1] }));
  // The first span has nothing before it, so it gives no event: whether the object was switched at
  // its start is unknown.
  return changes
    .filter(({ value, before }) => before && before.value !== value)
    .map(({ from: time, value, index }) => {
      // Every fourth span is credited to the friend, to vary the sample. Recorded changes are
      // excepted, because they must show the user as their cause. The comparison needs the
      // unrounded milliseconds.
      const isByFriend = index % 4 === 0 && !recordedTimes.has(time);
      const initiator = friend && isByFriend ? { user: friend } : initiatorOf(user);
      // Valves have a code of their own for open. Any other value counts as off.
      const isOn = value === states.on || value === states.valveOpen;
      const code = isOn ? eventCodes.switchedOn : eventCodes.switchedOff;
      return {
        created_at: Math.floor(time / 1000),
        ...eventAbout(object, code, '{OBJECT}: {state}', initiator, { state: isOn ? 'on' : 'off' }),
      };
    });
}

/** The events of these objects within a time (in seconds), newest first. */
export function journalOf(user: Account, objects: readonly JsonMap[], from: number, to: number): JournalEvent[] {
  const events = objects.flatMap((object) => {
    const id = Number(object.id);
    const objectInfo = {
      id,
      name: object.name ?? '',
      type: object.type ?? 0,
      serial_number: object.serial_number ?? '',
    };
    if (switchFamilies.includes(familyOf(object)))
      return switchEvents(user, object, from, to).map((event) => ({ ...event, object: objectInfo }));
    const events: JournalEvent[] = [];
    // Spreads the objects over the interval, so that their events don't all fall on the same
    // second. The shift depends only on the id, so an event keeps its time whatever period is
    // asked for.
    const shift = (id * 7919) % eventInterval;
    // Starts with the first step at or after "from"; "to" is included. For id 1 the shift is 7919,
    // so from = 20000 gives count 2 and a first event at 2 * 10800 + 7919 = 29519.
    for (let count = Math.ceil((from - shift) / eventInterval); count * eventInterval + shift <= to; count++) {
      const time = count * eventInterval + shift;
      // Adding the id puts objects at different points of the cycle of samples at the same step.
      events.push({ created_at: time, ...sampleEvent(user, object, count + id, time), object: objectInfo });
    }
    return events;
  });
  // The sort is stable, so events of the same second keep the order of the objects.
  return events.toSorted((one, other) => other.created_at - one.created_at);
}

/** Whether a friend or technician caused an event, by their user id or membership id. */
export function isCausedBy({ initiator }: JournalEvent, kind: 'user' | 'technician', id: number): boolean {
  // An event with another kind of initiator has no such member, so the comparisons below yield
  // false.
  const person = initiator[kind] as JsonMap | undefined;
  return person?.id === id || person?.member_id === id;
}
