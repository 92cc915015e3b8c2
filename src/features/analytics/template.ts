import { FormatFailure } from '../../core/api/errors';
import { currentCatalog } from '../../core/catalog/catalog';
import { isJsonMap, type Json, type JsonMap } from '../../core/json/json';
import { entriesInOrder } from '../../core/json/order';
import { readJsonPath } from '../../core/json/read';
import { deviceKind, typeCode } from '../../core/model/typeCode';
import { catalogText } from '../../core/texts/catalogTexts';
import { decodeCharacters } from '../../core/texts/characters';

/** What a zone covers: a range of values, or some states. */
export interface ZoneType {
  id: number;
  /** A key of the catalog's texts. */
  name: string;
  unit?: string;
  /** The device families that report such values or states. */
  families: readonly number[];
  /** Empty for a range of values. */
  states: readonly number[];
}

const textPrefix = 'controllers.analyticsTemplate.';

export const zoneTypes: readonly ZoneType[] = [
  { id: 1, name: `${textPrefix}zoneTypeTemperature`, unit: 'units.celsius', families: [12, 18], states: [] },
  { id: 2, name: `${textPrefix}zoneTypeHumidity`, unit: 'units.percent', families: [13], states: [] },
  { id: 3, name: `${textPrefix}zoneTypeCurrent`, unit: 'units.a', families: [15], states: [] },
  { id: 4, name: 'overview.carbonMonoxide', unit: 'units.ppm', families: [35], states: [] },
  { id: 5, name: `${textPrefix}zoneTypeStatusNormAlarm`, families: [3, 4, 5, 6, 7, 8, 9, 11], states: [7, 8] },
  { id: 6, name: `${textPrefix}zoneTypeStatusContact`, families: [10], states: [9, 10] },
  { id: 7, name: `${textPrefix}zoneTypeStatusRelay`, families: [20], states: [5, 6] },
];

export const zoneTypeOf = (id: number | undefined) => zoneTypes.find((type) => type.id === id);

export interface Zone {
  id: number;
  name: string;
  type: number;
  /** Six hexadecimal digits. */
  colour: string;
  min?: number;
  max?: number;
  states: readonly number[];
}

export interface TemplateObject {
  id: number;
  name: string;
  type: number;
  /** The controller's name. */
  system: string;
}

/** Defines in which zones the time of objects is counted. */
export interface Template {
  id: number;
  name: string;
  zones: readonly Zone[];
  objects: readonly TemplateObject[];
  bindings: readonly { zone: number; object: number }[];
}

/** The type of a new zone: temperature. */
export const defaultZoneType = 1;
export const defaultColour = '9575CD';

/** Throws if there is no id. */
export function idIn(record: Json | undefined, key = 'id'): number {
  const id = readJsonPath([key], record, 'integer');
  if (id === undefined) throw new FormatFailure(`A record without "${key}"`);
  return id;
}

export const compareTexts = (one: string, other: string): number => (one < other ? -1 : Number(one > other));

/** The records of a map by id, in the cloud's order. */
export function recordsIn(json: JsonMap, key: string): JsonMap[] {
  const records = json[key] ?? {};
  if (!isJsonMap(records)) throw new FormatFailure('Expected records');
  return entriesInOrder(records).map(([, record]) => {
    if (!isJsonMap(record)) throw new FormatFailure('Expected records');
    return record;
  });
}

export function nameIn(record: JsonMap): string {
  const name = readJsonPath(['name'], record, 'text');
  return name === undefined ? `#${idIn(record)}` : decodeCharacters(name);
}

/** The record's colour as six hexadecimal digits. */
export function colourIn(record: JsonMap, fallback: string): string {
  const colour = (readJsonPath(['color'], record, 'text') ?? '').replaceAll('#', '');
  return /^[\da-f]{6}$/i.test(colour) ? colour : fallback;
}

export function readTemplate(json: JsonMap): Template {
  const records = recordsIn(json, 'objects');
  const systems = new Map(records.map((record) => [idIn(record), nameIn(record)]));
  const objects = records.filter((record) => record.system_id != null);
  const sortName = (record: JsonMap) => String(record.name ?? null).toLowerCase();
  objects.sort((one, other) => compareTexts(sortName(one), sortName(other)));
  return {
    id: idIn(json),
    name: nameIn(json),
    zones: recordsIn(json, 'zones')
      .map(readZone)
      .toSorted((one, other) => one.type - other.type || one.id - other.id),
    objects: objects.map((record) => ({
      id: idIn(record),
      name: nameIn(record),
      type: idIn(record, 'type'),
      system: systems.get(idIn(record, 'system_id')) ?? '',
    })),
    bindings: (readJsonPath(['bindings'], json, 'list') ?? []).map((binding) => ({
      zone: idIn(binding, 'zone_id'),
      object: idIn(binding, 'object_id'),
    })),
  };
}

function readZone(record: JsonMap): Zone {
  return {
    id: idIn(record),
    name: nameIn(record),
    type: idIn(record, 'zone_type'),
    colour: colourIn(record, defaultColour),
    min: readJsonPath(['settings', 'min'], record, 'number'),
    max: readJsonPath(['settings', 'max'], record, 'number'),
    states: readJsonPath(['settings', 'statuses'], record, 'integers') ?? [],
  };
}

export function writeZone({ name, type, colour, min, max, states }: Omit<Zone, 'id'>): JsonMap {
  const settings: JsonMap = zoneTypeOf(type)?.states.length
    ? { statuses: [...states] }
    : { min: min ?? null, max: max ?? null };
  return { name, zone_type: type, color: colour, settings };
}

/** Whether an object can be bound to a zone: it is a device that reports what the zone covers. */
export function canBind({ type }: Pick<TemplateObject, 'type'>, zone: Pick<Zone, 'type'>): boolean {
  const { kind, subtype } = typeCode(type);
  return kind === deviceKind && !!zoneTypeOf(zone.type)?.families.includes(subtype);
}

export const isBound = ({ bindings }: Template, object: TemplateObject, zone: Zone): boolean =>
  bindings.some((binding) => binding.object === object.id && binding.zone === zone.id);

/** The objects that could be bound to a zone but aren't. */
export const unboundObjects = (template: Template, zone: Zone): TemplateObject[] =>
  template.objects.filter((object) => canBind(object, zone) && !isBound(template, object, zone));

export const canOrderReport = ({ zones, objects, bindings }: Template): boolean =>
  zones.length > 0 && objects.length > 0 && bindings.length > 0;

export function stateName(code: number): string {
  const state = currentCatalog().states.get(code);
  return (state?.key && catalogText(state.key)) || String(code);
}
