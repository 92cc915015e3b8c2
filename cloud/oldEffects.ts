import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { isKind, type KindName } from '../src/core/model/kinds';
import { refuseOld } from './answers';
import type { OldEffect } from './furniture';
import { linkTo } from './oldHome';

export const malformed = 5000010013;

/** Parameters of old commands: each takes one type of value, which later copies of the object show at a path. */
const taking = (fits: (value: Json) => boolean) => (path: string) => checked(fits, (value) => ({ [path]: value }));

/** What a parameter does, once its value is one that the controller understands. */
export const checked =
  (fits: (value: Json) => boolean, effect: Exclude<OldEffect, string>): OldEffect =>
  (value, to) => {
    if (!fits(value)) throw refuseOld(malformed, { value });
    return effect(value, to);
  };

export const isInteger = (value: Json) => Number.isInteger(value);
export const isNumber = (value: Json) => typeof value === 'number';
export const isText = (value: Json) => typeof value === 'string';

export const integer = taking(isInteger);
export const number = taking(isNumber);
export const text = taking(isText);
export const boolean = taking((value) => typeof value === 'boolean');
/** Off or on, as 0 or 1. */
export const flag = taking((value) => value === 0 || value === 1);
export const oneOf = (path: string, ...values: Json[]) => taking((value) => values.includes(value))(path);
export const week = (path: string, cells: number, highest: number) =>
  taking(
    (value) =>
      Array.isArray(value) &&
      value.length === cells &&
      value.every((cell) => Number.isInteger(cell) && Number(cell) >= 0 && Number(cell) <= highest),
  )(path);

/** A map of parameters, of which a command may name some. */
export const group = (members: Readonly<Record<string, OldEffect>>): OldEffect =>
  checked(isJsonMap, (value, to) => {
    const shown: JsonMap = {};
    for (const [name, member] of Object.entries(value as JsonMap)) {
      const effect = Object.hasOwn(members, name) ? members[name]! : undefined;
      if (effect === undefined) throw refuseOld(malformed, { name });
      Object.assign(shown, typeof effect === 'string' ? { [effect]: member } : effect(member, to));
    }
    return shown;
  });

/** The same name under one path each, such as the limits of a phase. */
export const groupAt = (path: string, members: Readonly<Record<string, (path: string) => OldEffect>>): OldEffect =>
  group(Object.fromEntries(Object.entries(members).map(([name, make]) => [name, make(`${path}.${name}`)])));

/** The id of another object, of one of these kinds; later copies hold its whole record. Some numbers mean something else. */
export const linked = (
  path: string,
  kinds: readonly KindName[],
  others: Readonly<Record<number, Json>> = { [-1]: null },
) =>
  checked(isInteger, (id, { home }) => {
    const other = others[Number(id)];
    if (other !== undefined) return { [path]: other };
    const record = home.objects.get(Number(id))?.json;
    if (!record || !kinds.some((kind) => isKind({ json: record }, kind))) throw refuseOld(malformed, { id });
    return { [path]: linkTo(Number(id)) };
  });

/** A parameter that only some kinds of object have. */
export const onlyFor = (kinds: readonly KindName[], effects: Readonly<Record<string, OldEffect>>) =>
  Object.fromEntries(
    Object.entries(effects).map(([name, effect]): [string, OldEffect] => [
      name,
      (value, to) => {
        if (!kinds.some((kind) => isKind({ json: to.object }, kind))) throw refuseOld(malformed, { name });
        return typeof effect === 'string' ? { [effect]: value } : effect(value, to);
      },
    ]),
  );

/** The controller picks the adapter that serves a device, or the user does. */
export const deviceMaster = checked(
  (value) =>
    isJsonMap(value) &&
    typeof value.auto === 'boolean' &&
    isInteger(value.id ?? null) &&
    Object.keys(value).length === 2,
  (value, { home }) => {
    const { auto, id } = value as JsonMap;
    const adapter = home.objects.get(Number(id))?.json;
    if (id !== 255 && !(adapter && isKind({ json: adapter }, 'loraAdapter'))) throw refuseOld(malformed, { id: id! });
    return { 'config.device_master.auto': auto!, 'config.device_master.local_id': adapter?.local_id ?? null };
  },
);
