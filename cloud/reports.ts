import type { Json, JsonMap } from '../src/core/json/json';
import type { AnswerMap } from './answers';
import type { Home } from './home';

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
const zoneTypes: Readonly<Record<number, { families: number[]; states?: number[] }>> = {
  1: { families: [12, 18] },
  2: { families: [13] },
  3: { families: [15] },
  4: { families: [35] },
  5: { families: [3, 4, 5, 6, 7, 8, 9, 11], states: [7, 8] },
  6: { families: [10], states: [9, 10] },
  7: { families: [20], states: [5, 6] },
};

const minute = 60_000;
const noData = -1;
const outside = -2;
const stateLine = 1;
const valueLine = 2;

const statesOf = ({ settings }: Zone) => (settings.statuses ?? []) as Json[];
const rangeOf = ({ settings }: Zone) => [Number(settings.min), Number(settings.max)] as const;

/** Whether a zone's settings fit its type. */
export function isZone({ zone_type: type, settings, color, name }: JsonMap): boolean {
  const known = zoneTypes[Number(type)];
  if (!known || typeof name !== 'string' || !/^[\da-f]{6}$/i.test(String(color))) return false;
  if (typeof settings !== 'object' || settings === null || Array.isArray(settings)) return false;
  const { states } = known;
  if (states)
    return (
      Object.keys(settings).join() === 'statuses' &&
      Array.isArray(settings.statuses) &&
      settings.statuses.every((state) => states.includes(state as number))
    );
  const { min, max, ...others } = settings;
  return typeof min === 'number' && typeof max === 'number' && min < max && !Object.keys(others).length;
}

export const accepts = ({ zone_type: type }: Zone, object: JsonMap | undefined) =>
  Number(object?.type) >> 24 === 1 && zoneTypes[type]!.families.includes((Number(object?.type) >> 12) & 0xfff);

/** The error code if an object has two overlapping zones. */
export function overlapIn({ zones, bindings }: Template): number | undefined {
  for (const { zone_id: id, object_id: object } of bindings) {
    const zone = zones.find((one) => one.id === id)!;
    const others = zones.filter(
      (other) =>
        other.id > id &&
        other.zone_type === zone.zone_type &&
        bindings.some((binding) => binding.zone_id === other.id && binding.object_id === object),
    );
    for (const other of others) {
      if (zoneTypes[zone.zone_type]!.states) {
        if (statesOf(zone).some((state) => statesOf(other).includes(state))) return 13019;
        continue;
      }
      const [[from, to], [otherFrom, otherTo]] = [rangeOf(zone), rangeOf(other)];
      if (from < otherTo && otherFrom < to) return 13022;
    }
  }
  return undefined;
}

/** How long each object was in each of its zones, according to its charts. */
export function timesInZones(home: Home, template: Template, begin: number, end: number): AnswerMap[] {
  return template.objects.flatMap((id) => {
    const object = home.objects.get(id);
    const own = template.zones.filter((zone) =>
      template.bindings.some((binding) => binding.object_id === id && binding.zone_id === zone.id),
    );
    if (!object) return [];
    return [stateLine, valueLine].flatMap((line) => {
      const zones = own.filter(({ zone_type: type }) => (line === stateLine) === !!zoneTypes[type]!.states);
      if (!zones.length) return [];
      const seconds = new Map<number, number>();
      const add = (zone: number, time: number) => seconds.set(zone, (seconds.get(zone) ?? 0) + time / 1000);
      const now = Math.min(end, Math.max(begin, Date.now()));
      if (line === stateLine) {
        const spans = home.past.spans(object, begin, now);
        spans.forEach(({ from, value }, at) => {
          const zone = zones.find((one) => statesOf(one).includes(value as number));
          add(value === undefined ? noData : (zone?.id ?? outside), (spans[at + 1]?.from ?? now) - from);
        });
      } else
        for (let time = begin; time < now; time += minute) {
          const value = home.past.valueAt(object, line, time);
          const zone = zones.find((one) => value! >= rangeOf(one)[0] && value! < rangeOf(one)[1]);
          add(value === undefined ? noData : (zone?.id ?? outside), Math.min(minute, now - time));
        }
      // Nothing is known of the future
      if (now < end) add(noData, end - now);
      return [...seconds].map(([zone, time]) => ({
        object_id: id,
        zone_id: zone,
        index: line,
        value_seconds: Math.round(time),
      }));
    });
  });
}
