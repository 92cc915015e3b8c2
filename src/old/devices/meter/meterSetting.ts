import { bindDevice, type DeviceSetting } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

type MeterValue = 'boolean' | 'integer' | 'number';
type More<T extends MeterValue> = Partial<Pick<DeviceSetting<T>, 'param' | 'missing' | 'isEnabled' | 'whyNot'>>;

export function bindMeter<T extends MeterValue>(holder: ObjectHolder, at: string, type: T, more?: More<T>) {
  return bindDevice(holder, { at, type, command: 'set_counter', ...more });
}

/** Binds a limit or the switch of a notification. The command takes both below the name of their group. */
export function bindNotice<T extends MeterValue>(holder: ObjectHolder, group: string, key: string, type: T) {
  return bindMeter(holder, `config.${group}.${key}`, type, { param: `${group}.${key}` });
}
