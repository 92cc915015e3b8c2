import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { mapEntriesAt, mapsAt } from '../json/read';

/** The boiler protocols, brands and models that adapters support. */
export interface BoilerReference {
  protocols: readonly BoilerProtocol[];
  /** Protocol ids by adapter type. */
  bindings: ReadonlyMap<number, number>;
}

export interface BoilerProtocol {
  id: number;
  name: string;
  /** The type that a universal adapter takes on when it is set to this protocol. */
  code?: number;
  brands: readonly ProtocolBrand[];
}

export interface ProtocolBrand {
  code: number;
  name: string;
  models: readonly ProtocolModel[];
}

export interface ProtocolModel {
  code: number;
  name: string;
  /** The code by which the adapter knows how to control the boiler. */
  func: number;
}

/** Parses the cloud's "references/boilers". Throws if it is malformed. */
export function parseBoilerReference(answer: JsonMap): BoilerReference {
  if (!isJsonMap(answer.protocols)) return parseOlderReference(answer);
  return {
    protocols: mapEntriesAt(['protocols'], answer).map(([, protocol]) => ({
      id: neededInteger(protocol, 'id'),
      name: nameOf(protocol),
      code: integerOf(protocol.code),
      brands: parseBrands(protocol.brands),
    })),
    bindings: new Map(
      mapsAt(['bindings'], answer).map((binding) => [
        neededInteger(binding, 'device_type'),
        neededInteger(binding, 'protocol_id'),
      ]),
    ),
  };
}

function parseOlderReference(answer: JsonMap): BoilerReference {
  const protocols = mapEntriesAt(['adapters'], answer)
    .filter(([key]) => isInteger(key))
    .map(([key, adapter]) => ({ id: Number(key), name: key, brands: parseBrands(adapter.brands) }));
  return { protocols, bindings: new Map(protocols.map(({ id }) => [id, id])) };
}

const parseBrands = (brands: Json | undefined): ProtocolBrand[] =>
  mapEntriesAt([], brands).map(([key, brand]) => ({
    code: codeOf(key, brand),
    name: nameOf(brand),
    models: mapEntriesAt(['models'], brand).map(([modelKey, model]) => ({
      code: codeOf(modelKey, model),
      name: nameOf(model),
      func: neededInteger(model, 'func'),
    })),
  }));

const isInteger = (text: string) => /^-?\d+$/.test(text);
const integerOf = (value: Json | undefined) => (typeof value === 'number' ? Math.trunc(value) : undefined);
const nameOf = ({ name }: JsonMap) => (name == null ? '' : String(name));

function neededInteger(map: JsonMap, name: string): number {
  const value = integerOf(map[name]);
  if (value === undefined) throw new TypeError(`Boiler reference without a number at "${name}"`);
  return value;
}

function codeOf(key: string, map: JsonMap): number {
  const code = integerOf(map.code) ?? (isInteger(key) ? Number(key) : undefined);
  if (code === undefined) throw new TypeError(`Boiler reference without a code for "${key}"`);
  return code;
}

/** Whether adapters of a type support every protocol, so that the user may change it. */
export function isUniversalAdapter(type: number): boolean {
  return (type >= 0x1024013 && type <= 0x1024017) || (type >= 0x102401c && type <= 0x1024020);
}

/** The protocol of an adapter, looked up by its type, then by the type that it is derived from. */
export function protocolOf({ protocols, bindings }: BoilerReference, type: number, base = type) {
  for (const candidate of [type, base]) {
    const found = protocols.find(({ id }) => id === bindings.get(candidate));
    if (found) return found;
  }
  return undefined;
}

/** The protocols that an adapter can be set to. */
export function protocolsFor(reference: BoilerReference, type: number, base = type): BoilerProtocol[] {
  if (isUniversalAdapter(type)) return reference.protocols.filter(({ code }) => code !== undefined);
  const protocol = protocolOf(reference, type, base);
  return protocol ? [protocol] : [];
}

/** A brand or model that several protocols may list, compared without case and extra spaces. */
export interface BoilerGroup<T> {
  key: string;
  name: string;
  members: T[];
}

export interface BoilerChoice {
  protocol: BoilerProtocol;
  brand: number;
  model: number;
  func: number;
}

export function boilerNameKey(name: string): string {
  return name.trim().toLowerCase().replace(/\s+/g, ' ');
}

/** Merges the brands of several protocols into one list. Each boiler carries its choices. */
export function mergeBoilers(protocols: readonly BoilerProtocol[]): BoilerGroup<BoilerGroup<BoilerChoice>>[] {
  const brands: BoilerGroup<BoilerGroup<BoilerChoice>>[] = [];
  for (const protocol of protocols)
    for (const brand of protocol.brands) {
      const models = groupIn(brands, brand.name).members;
      for (const { code, name, func } of brand.models)
        groupIn(models, name).members.push({ protocol, brand: brand.code, model: code, func });
    }
  return brands;
}

function groupIn<T>(groups: BoilerGroup<T>[], name: string): BoilerGroup<T> {
  const key = boilerNameKey(name);
  let group = groups.find((known) => known.key === key);
  if (!group) groups.push((group = { key, name, members: [] }));
  return group;
}
