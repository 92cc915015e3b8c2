import type { Bound } from '../../bound';
import type { JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { setJsonAtPath } from '../../json/write';
import type { ObjectHolder } from './objectHolder';

/** For each type, the value that views show and the one that is sent. */
interface Types {
  /** A switch that is sent as 1 or 0. */
  flag: [shown: boolean, sent: 0 | 1];
  boolean: [shown: boolean, sent: boolean];
  integer: [shown: number, sent: number];
  number: [shown: number, sent: number];
  text: [shown: string, sent: string];
}

export interface DeviceSetting<T extends keyof Types> {
  /** The path of the value in the record. */
  at: string;
  type: T;
  command: string;
  /** The name of the value in the command, by default the last key of `at`. A dotted name makes nested maps. */
  param?: string | ((value: Types[T][1]) => JsonMap);
  /** The value to show while the record has none. */
  missing?: Types[T][0];
  version?: 0 | 1;
  /** How many snapshots the value overrides, as they may be stale. By default it does so for 20 seconds. */
  staleSnapshots?: number;
  isEnabled?: boolean;
  whyNot?: string;
}

/** Binds a setting of an old-cabinet object. After a failed change the old value is back, and the user is told. */
export function bindDevice<T extends keyof Types>(holder: ObjectHolder, setting: DeviceSetting<T>): Bound<Types[T][0]> {
  const { at, type, command, param = at.slice(at.lastIndexOf('.') + 1), missing, version, staleSnapshots } = setting;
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
      void holder.change({ [at]: sent }, command, paramsFor(sent), version, { staleSnapshots });
    },
  };
}
