import { bindDevice, type DeviceSetting } from '../../../core/objects/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/objectHolder';

type MeterValue = 'boolean' | 'integer' | 'number';
type More<T extends MeterValue> = Partial<Pick<DeviceSetting<T>, 'param' | 'missing' | 'isEnabled' | 'whyNot'>>;

/** One setting of an electricity meter. */
export function bindMeter<T extends MeterValue>(holder: ObjectHolder, at: string, type: T, more?: More<T>) {
  return bindDevice(holder, { at, type, command: 'set_counter', ...more });
}

/** The limit or switch of a notice, which the command takes under the name of its group. */
export function bindNotice<T extends MeterValue>(holder: ObjectHolder, group: string, key: string, type: T) {
  return bindMeter(holder, `config.${group}.${key}`, type, { param: `${group}.${key}` });
}
