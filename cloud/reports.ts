import type { Json, JsonMap } from '../src/core/json/json';
import type { AnswerMap } from './answers';
import { stateLine, valueLine } from './chartLines';
import { families, familyOf, states } from './codes';
import type { ErrorName } from './errors';
import type { Home } from './home';
import type { Past } from './past';

export interface Zone extends JsonMap {
  id: number;
  name: string;
  zone_type: number;
  color: string;
  settings: JsonMap;
}
export interface Binding extends JsonMap {
  zone_id: number;
  object_id: number;
}
export interface Template {
  id: number;
  name: string;
  objects: number[];
  zones: Zone[];
  bindings: Binding[];
}

/** The device families of each type of zone, and its states if it has no range. */
const zoneTypes: Readonly<Record<number, { families: readonly number[]; states?: readonly number[] }>> = {
  1: { families: [families.temperature, families.radioThermostat] },
  2: { families: [families.humidity] },
  3: { families: [families.current] },
  4: { families: [families.carbonMonoxide] },
  5: {
    families: [
      families.leak,
      families.level,
      families.door,
      families.smoke,
      families.gas,
      families.motion,
      families.mains,
      families.pressure,
    ],
    states: [states.normal, states.alarm],
  },
  6: { families: [families.contact], states: [states.contactClosed, states.contactOpen] },
  7: { families: [families.relay], states: [states.on, states.off] },
};

const minute = 60_000;
/** Stand for a zone's id in reports. */
export const noData = -1;
export const outsideZones = -2;

const statesOf = ({ settings }: Zone) => (settings.statuses ?? []) as Json[];
const rangeOf = ({ settings }: Zone) => [Number(settings.min), Number(settings.max)] as const;
const hasStates = ({ zone_type: type }: Zone) => zoneTypes[type]!.states !== undefined;

/** Whether a zone's settings fit its type. */
export function isZone({ zone_type: type, settings, color, name }: JsonMap): boolean {
  const zoneType = zoneTypes[Number(type)];
  if (!zoneType || typeof name !== 'string' || !/^[\da-f]{6}$/i.test(String(color))) return false;
  if (typeof settings !== 'object' || settings === null || Array.isArray(settings)) return false;
  const { states: allowedStates } = zoneType;
  if (allowedStates)
    return (
      Object.keys(settings).join() === 'statuses' &&
      Array.isArray(settings.statuses) &&
      settings.statuses.every((state) => allowedStates.includes(state as number))
    );
  const { min, max, ...unknownSettings } = settings;
  return typeof min === 'number' && typeof max === 'number' && min <= max && !Object.keys(unknownSettings).length;
}

export const isZoneFor = ({ zone_type: type }: Zone, object: JsonMap | undefined) =>
  object !== undefined && zoneTypes[type]!.families.includes(familyOf(object));

/** The error if an object has two overlapping zones. */
export function overlapError({ zones, bindings }: Template): ErrorName | undefined {
  for (const { zone_id: id, object_id: object } of bindings) {
    const zone = zones.find((one) => one.id === id)!;
    const laterZones = zones.filter(
      (other) =>
        other.id > id &&
        other.zone_type === zone.zone_type &&
        bindings.some((binding) => binding.zone_id === other.id && binding.object_id === object),
    );
    if (hasStates(zone)) {
      const laterStates = laterZones.flatMap(statesOf);
      if (statesOf(zone).some((state) => laterStates.includes(state))) return 'zoneStatesOverlap';
    } else if (laterZones.some((other) => doRangesOverlap(zone, other))) return 'zoneRangesOverlap';
  }
  return undefined;
}

function doRangesOverlap(zone: Zone, other: Zone): boolean {
  const [min, max] = rangeOf(zone);
  const [otherMin, otherMax] = rangeOf(other);
  return min < otherMax && otherMin < max;
}

function isInZone(value: number, zone: Zone): boolean {
  if (hasStates(zone)) return statesOf(zone).includes(value);
  const [min, max] = rangeOf(zone);
  return value >= min && value < max;
}

/** How long each object was in each of its zones, according to its charts. */
export function timesInZones(home: Home, template: Template, begin: number, end: number): AnswerMap[] {
  return template.objects.flatMap((id) => {
    const object = home.objects.get(id);
    if (!object) return [];
    const objectZones = template.zones.filter((zone) =>
      template.bindings.some((binding) => binding.object_id === id && binding.zone_id === zone.id),
    );
    return [stateLine, valueLine].flatMap((line) => {
      const zones = objectZones.filter((zone) => hasStates(zone) === (line === stateLine));
      if (!zones.length) return [];
      const seconds = secondsInZones(home.past, object, line, zones, begin, end);
      return [...seconds].map(([zone, time]) => ({
        object_id: id,
        zone_id: zone,
        index: line,
        value_seconds: Math.round(time),
      }));
    });
  });
}

/** By zone id, how long a chart line of an object was in each of the zones. */
function secondsInZones(past: Past, object: JsonMap, line: number, zones: Zone[], begin: number, end: number) {
  const seconds = new Map<number, number>();
  const add = (zone: number, time: number) => seconds.set(zone, (seconds.get(zone) ?? 0) + time / 1000);
  const zoneOf = (value: number | undefined) =>
    value === undefined ? noData : (zones.find((zone) => isInZone(value, zone))?.id ?? outsideZones);
  const now = Math.min(end, Math.max(begin, Date.now()));
  if (line === stateLine) {
    const spans = past.spans(object, begin, now);
    for (const [index, { from, value }] of spans.entries()) add(zoneOf(value), (spans[index + 1]?.from ?? now) - from);
  } else
    for (let time = begin; time < now; time += minute)
      add(zoneOf(past.valueAt(object, line, time)), Math.min(minute, now - time));
  // Nothing is known of the future
  if (now < end) add(noData, end - now);
  return seconds;
}
