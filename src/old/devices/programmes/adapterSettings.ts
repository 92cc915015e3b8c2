import { idOrDelete } from '../../../core/api/old/commands';
import { bind, type Bound } from '../../../core/bound';
import { BoilerAdapterRecord } from '../../../core/model/old/records/devices';
import type { ObjectRecord } from '../../../core/model/old/records/objectRecord';
import { bindDevice } from '../../../core/objects/old/deviceSetting';
import type { ObjectHolder } from '../../../core/objects/old/objectHolder';

const command = 'send_opentherm_program_3x_system';

const thermostatType = 4;

/** The settings of an adapter for each of `adapterHeatingTypes`. */
const settingsByType = new Map([
  [thermostatType, { relay_mode: 0, aux_sensor: 0, pza: 0 }],
  [5, { relay_mode: 1, aux_sensor: 0, pza: 0 }],
  [6, { relay_mode: 0, aux_sensor: 0, pza: 1 }],
  [7, { relay_mode: 0, aux_sensor: 1, pza: 1 }],
  [8, { relay_mode: 1, aux_sensor: 1, pza: 1 }],
]);

/** Binds the heating type of a boiler adapter. Unknown combinations of settings count as the first type. */
export const bindAdapterType = (adapter: ObjectHolder): Bound<number> =>
  bind(
    () => heatingTypeOf(adapter.record),
    (type) => {
      const params = settingsByType.get(type)!;
      const values = Object.fromEntries(Object.entries(params).map(([key, value]) => [`config.${key}`, value]));
      void adapter.change(values, command, params);
    },
  );

function heatingTypeOf(adapter: ObjectRecord): number {
  if (!(adapter instanceof BoilerAdapterRecord)) return thermostatType;
  const { relayMode, auxSensor, weatherCurve } = adapter;
  const matchingType = [...settingsByType].find(
    ([, { relay_mode: relay, aux_sensor: aux, pza }]) =>
      pza === weatherCurve && relay === relayMode && (!pza || aux === auxSensor),
  );
  return matchingType?.[0] ?? thermostatType;
}

export const bindAdapterCurve = (adapter: ObjectHolder): Bound<number> =>
  bindDevice(adapter, { at: 'config.pza_curve_number', type: 'integer', command });

/** Sets the outdoor sensor of an adapter, or clears it with `null`. */
export function setOutdoorSensor(adapter: ObjectHolder, sensor: ObjectRecord | null): void {
  const params = { id_sensor_environment: idOrDelete(sensor) };
  void adapter.change({ 'config.sensor_environment': sensor?.json ?? null }, command, params);
}
