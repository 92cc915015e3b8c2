import { isJsonMap } from '../src/core/json/json';
import type { Json, JsonMap } from '../src/core/json/json';
import type { PatchOperation } from '../src/core/json/patches';
import type { CommandOrder } from './home';

const modes: Record<number, string> = { 1: 'economy', 2: 'standard', 3: 'comfort' };

/** What a device reports once it has carried out a command. */
export function reactionTo(object: JsonMap, { code, payload }: CommandOrder): PatchOperation[] {
  const base = (mode: Json | undefined) => {
    const name = modes[Number(mode)];
    return ['dashboard.setpoint.%.value', 'settings.%.setpoint.value', 'settings.%.setpoint']
      .map((path) => at(object, path.replace('%', `${name}`)))
      .find((value) => value != null);
  };
  const set = (jsonpath: string, value: Json = null): PatchOperation => ({ jsonpath, value });

  if (code === 34 && typeof payload.mode === 'number') {
    const setpoint = base(payload.mode);
    return [
      set('dashboard.mode.global', payload.mode),
      set('dashboard.mode.current', payload.mode),
      set('dashboard.setpoint.temporary.delta', 0),
      ...(typeof setpoint === 'number' ? [set('dashboard.setpoint.value', setpoint)] : []),
    ];
  }
  if (code === 44) {
    const setpoint = base(at(object, 'dashboard.mode.global'));
    const { delta } = payload;
    const isKnown = typeof setpoint === 'number' && typeof delta === 'number';
    return [
      set('dashboard.setpoint.temporary.delta', delta),
      ...(isKnown ? [set('dashboard.setpoint.value', setpoint + delta)] : []),
    ];
  }
  if (code === 45)
    return [set('dashboard.setpoint.temporary.value', payload.value), set('dashboard.setpoint.value', payload.value)];
  return leaves(payload).map(([path, value]) => set(path, value));
}

function leaves(map: JsonMap, prefix = ''): [string, Json][] {
  return Object.entries(map).flatMap(([key, value]) =>
    isJsonMap(value) && Object.keys(value).length ? leaves(value, `${prefix}${key}.`) : [[prefix + key, value]],
  );
}

function at(object: JsonMap, path: string): Json | undefined {
  return path.split('.').reduce<Json | undefined>((value, key) => (isJsonMap(value) ? value[key] : undefined), object);
}
