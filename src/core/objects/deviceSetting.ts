import type { Bound } from '../bound';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { setJsonAtPath } from '../json/write';
import type { ObjectHolder } from './objectHolder';

/** What a view gets of each type, and what goes out. */
interface Types {
  /** A switch that is sent as 1 or 0. */
  flag: [shown: boolean, sent: 0 | 1];
  boolean: [shown: boolean, sent: boolean];
  integer: [shown: number, sent: number];
  number: [shown: number, sent: number];
  text: [shown: string, sent: string];
}

export interface DeviceSetting<T extends keyof Types> {
  /** Where the value stands in the record. */
  at: string;
  type: T;
  command: string;
  /** What the command calls it, else the last key of `at`; a dotted name lies in maps. */
  param?: string | ((value: Types[T][1]) => JsonMap);
  /** What counts while the record has no value. */
  missing?: Types[T][0];
  version?: 0 | 1;
  /** Against how many stale copies the value is held, in place of 20 seconds. */
  copies?: number;
  isEnabled?: boolean;
  whyNot?: string;
}

/** One setting of an old-cabinet object. It shows at once; a refusal takes it back and tells the user. */
export function bindDevice<T extends keyof Types>(holder: ObjectHolder, setting: DeviceSetting<T>): Bound<Types[T][0]> {
  const { at, type, command, param = at.slice(at.lastIndexOf('.') + 1), missing, version, copies } = setting;
  const { isEnabled = true, whyNot } = setting;
  const keys = at.split('.');
  const paramsFor = (value: Types[T][1]): JsonMap => {
    if (typeof param === 'function') return param(value);
    const params: JsonMap = {};
    setJsonAtPath(params, param.split('.'), value);
    return params;
  };
  return {
    get value(): Types[T][0] | undefined {
      return (readJsonPath(keys, holder.record.json, type) as Types[T][0] | undefined) ?? missing;
    },
    isBusy: false,
    isEnabled,
    whyNot,
    set(value) {
      const sent = (type === 'flag' ? Number(value) : value) as Types[T][1];
      void holder.change({ [at]: sent }, command, paramsFor(sent), version, { copies });
    },
  };
}
