import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { isKind, type KindName } from '../src/core/model/old/kinds';
import { refuseOld } from './answers';
import type { OldEffect } from './fixtures';
import { linkTo } from './oldHome';

/** A parameter that takes one type of value, and stores it at a path of the object's record. */
const storeIf = (isValid: (value: Json) => boolean) => (path: string) =>
  checked(isValid, (value) => ({ [path]: value }));

/** A parameter that refuses invalid values. */
export const checked =
  (isValid: (value: Json) => boolean, effect: OldEffect): OldEffect =>
  (value, context) => {
    if (!isValid(value)) throw refuseOld('malformed', { value });
    return effect(value, context);
  };

export const isInteger = (value: Json) => Number.isInteger(value);
export const isNumber = (value: Json) => typeof value === 'number';
export const isText = (value: Json) => typeof value === 'string';

export const integer = storeIf(isInteger);
export const number = storeIf(isNumber);
export const text = storeIf(isText);
export const boolean = storeIf((value) => typeof value === 'boolean');
/** A flag, as 0 or 1. */
export const flag = storeIf((value) => value === 0 || value === 1);
export const oneOf = (path: string, ...values: Json[]) => storeIf((value) => values.includes(value))(path);
export const week = (path: string, cells: number, highest: number) =>
  storeIf(
    (value) =>
      Array.isArray(value) &&
      value.length === cells &&
      value.every((cell) => Number.isInteger(cell) && Number(cell) >= 0 && Number(cell) <= highest),
  )(path);

/** A map of parameters, all of them optional. */
export const group = (members: Readonly<Record<string, OldEffect>>): OldEffect =>
  checked(isJsonMap, (value, context) => {
    const changes: JsonMap = {};
    for (const [name, member] of Object.entries(value as JsonMap)) {
      const effect = Object.hasOwn(members, name) ? members[name]! : undefined;
      if (effect === undefined) throw refuseOld('malformed', { name });
      Object.assign(changes, effect(member, context));
    }
    return changes;
  });

/** A group whose members have their own names below one path, such as a phase's limits. */
export const groupAt = (path: string, members: Readonly<Record<string, (path: string) => OldEffect>>): OldEffect =>
  group(Object.fromEntries(Object.entries(members).map(([name, make]) => [name, make(`${path}.${name}`)])));

/** The id of an object of these kinds, whose record becomes part of this one. `specialIds` are stored as these values. */
export const linked = (
  path: string,
  kinds: readonly KindName[],
  specialIds: Readonly<Record<number, Json>> = { [-1]: null },
) =>
  checked(isInteger, (id, { home }) => {
    const specialValue = specialIds[Number(id)];
    if (specialValue !== undefined) return { [path]: specialValue };
    const record = home.objects.get(Number(id))?.json;
    if (!record || !kinds.some((kind) => isKind({ json: record }, kind))) throw refuseOld('malformed', { id });
    return { [path]: linkTo(Number(id)) };
  });

/** Parameters that only some kinds of object have. */
export const onlyFor = (kinds: readonly KindName[], effects: Readonly<Record<string, OldEffect>>) =>
  Object.fromEntries(
    Object.entries(effects).map(([name, effect]): [string, OldEffect] => [
      name,
      (value, context) => {
        if (!kinds.some((kind) => isKind({ json: context.object }, kind))) throw refuseOld('malformed', { name });
        return effect(value, context);
      },
    ]),
  );

/** The radio adapter that serves a device, chosen by the controller or by the user. */
export const deviceMaster = checked(
  (value) =>
    isJsonMap(value) &&
    typeof value.auto === 'boolean' &&
    isInteger(value.id ?? null) &&
    Object.keys(value).length === 2,
  (value, { home }) => {
    const { auto, id } = value as JsonMap;
    const adapter = home.objects.get(Number(id))?.json;
    if (id !== 255 && !(adapter && isKind({ json: adapter }, 'loraAdapter'))) throw refuseOld('malformed', { id: id! });
    return { 'config.device_master.auto': auto!, 'config.device_master.local_id': adapter?.local_id ?? null };
  },
);
