import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { makeClients } from '../../api/testClients';
import type { JsonMap } from '../../json/json';
import { alwaysOn, pumpOverrunText, withoutCircuit } from '../../model/old/circuits';
import { heatingModeOf, programmeVariant } from '../../model/old/heatingProgramme';
import { ObjectRecord } from '../../model/old/records/objectRecord';
import { noControlRecord, parseObjectRecord } from '../../model/old/records/parse';
import { Notices } from '../../notices';
import { settle } from '../../realtime/testStreams';
import { type ObjectServices, ObjectStore } from '../objectStore';
import { holderOf, type ObjectHolder } from './objectHolder';
import {
  bindEnabled,
  bindManualMode,
  bindPumpTime,
  changeProgramme,
  selectMode,
  setHeater,
  setOffset,
  setPreset,
} from './programme';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const id = 3201;

/** A heating programme, and the parameters of each command that the cloud receives. */
function start(kind: number, config: JsonMap, state: JsonMap = {}) {
  const clients = makeClients('old');
  const notices = new Notices();
  const store = new ObjectStore({ ...clients, notices } as unknown as ObjectServices);
  const holder = holderOf(store, parseObjectRecord(structuredClone({ id, cloud_type: kind, config, state })));
  const sent = async () => {
    await settle(5);
    return clients.cloud.calls.splice(0).map(({ path, params: { token, object_id, id_object, ...params } }) => {
      expect([object_id ?? id_object, token]).toEqual([id, clients.access.token]);
      expect(path).toBe(kind === 32770 ? '/api/task/send_heating_program_3x_system' : '/api/v1/task/set_prog_therm');
      return params;
    });
  };
  return { ...clients, notices, holder, sent };
}

const classic = {
  flags: { control_from_schedule: 0, control_opentherm: 1 },
  pau_therm_pre_eco: 18,
  pau_therm_pre_std: 21,
  pau_therm_pre_comf: 21,
  pau_therm_value: 18,
};
const byHand = { control_from_schedule: 0, control_opentherm: 1 };

test.each<[(holder: ObjectHolder) => void, mode: string, target: number, params: JsonMap[]]>([
  [(it) => selectMode(it, 'Comfort'), 'Comfort', 21, [{ ...byHand, pau_therm_value: 21 }]],
  [(it) => selectMode(it, 'Schedule'), 'Schedule', 18, [{ ...byHand, control_from_schedule: 1 }]],
  [(it) => selectMode(it, 'Summer'), 'Economy', 18, []],
  [(it) => setPreset(it, 'Economy', 19), 'Economy', 19, [{ pau_therm_pre_eco: 19, pau_therm_value: 19 }]],
  [(it) => setPreset(it, 'Comfort', -60), 'Economy', 18, [{ pau_therm_pre_comf: -40 }]],
  [(it) => setPreset(it, 'OwnValue', 22), 'Economy', 18, []],
  [
    (it) => {
      selectMode(it, 'Comfort');
      setPreset(it, 'Comfort', 18);
    },
    'Comfort',
    18,
    [
      { ...byHand, pau_therm_value: 21 },
      { pau_therm_pre_comf: 18, pau_therm_value: 18 },
    ],
  ],
  [(it) => setHeater(it, null), 'Economy', 18, [{ id_boil_device: 'delete' }]],
  [
    (it) => {
      selectMode(it, 'OwnValue');
      setPreset(it, 'OwnValue', 18.5);
    },
    'OwnValue',
    18.5,
    [
      { ...byHand, pau_therm_value: 18, pau_therm_pre_usr: 18 },
      { pau_therm_pre_usr: 18.5, pau_therm_value: 18.5 },
    ],
  ],
])('an older programme: %s', async (change, mode, target, params) => {
  const { holder, sent } = start(32770, classic);
  change(holder);
  expect([holder.presetMode, holder.valueAt('config.pau_therm_value')]).toEqual([mode, target]);
  vi.advanceTimersByTime(2000);
  expect(await sent()).toEqual(params);
});

test('an older programme shows the temperature of its week again after its own value is refused', async () => {
  const flags = { control_from_schedule: 1, control_opentherm: 1 };
  const { holder, cloud } = start(32770, { ...classic, flags, pau_therm_pre_usr: 22 });
  for (const _ of ['mode', 'temperature']) {
    cloud.fail('task/send_heating_program_3x_system', { error: 5000010034 });
    cloud.fail('objects/get_object', 'drop');
  }
  selectMode(holder, 'OwnValue');
  setPreset(holder, 'OwnValue', 22.5);
  await settle(5);
  vi.advanceTimersByTime(2000);
  await settle(5);
  const values = ['pau_therm_value', 'pau_therm_pre_usr'].map((key) => holder.valueAt(`config.${key}`));
  expect([holder.presetMode, ...values]).toEqual(['Schedule', 18, 22]);
});

test('quick changes of the pump time of an older programme are sent as one', async () => {
  const { holder, sent } = start(32770, classic);
  const time = bindPumpTime(holder);
  expect(time.value).toBe(alwaysOn);
  for (const seconds of [30, 60, 90]) time.set(seconds);
  expect([time.value, pumpOverrunText(holder.record), await sent()]).toEqual([90, '90 sec', []]);
  vi.advanceTimersByTime(2000);
  expect(await sent()).toEqual([{ pau_therm_del_pump: 90 }]);
});

const presets = { conf_econom: { value: 18 }, conf_comfort: { value: 21 }, conf_standard: { setpoint_type: 1 } };

test.each<[kind: number, (holder: ObjectHolder) => void, params: JsonMap[]]>([
  [32778, (it) => selectMode(it, 'Economy'), [{ set_relative: 0 }, { mode: 1 }]],
  [32778, (it) => selectMode(it, 'Comfort'), [{ mode: 3 }]],
  [32775, (it) => selectMode(it, 'Comfort'), [{ set_relative: 0 }, { mode: 3 }]],
  [32778, (it) => selectMode(it, 'Actual'), []],
  [32778, (it) => setPreset(it, 'Economy', 22.46), [{ conf_econom: { value: 22.5 } }]],
  [32778, (it) => setPreset(it, 'Economy', -60), [{ conf_econom: { value: -55 } }]],
  [32778, (it) => setPreset(it, 'Standart', 20), []],
  [32778, (it) => setOffset(it, 85), [{ set_relative: 79 }]],
  [32778, (it) => setOffset(it, -30), [{ set_relative: -21 }]],
  [32778, (it) => setHeater(it, noControlRecord()), [{ boil_device_id: -2 }]],
  [32778, (it) => bindEnabled(it).set(false), [{ flags: { enable: false } }]],
  [32776, (it) => bindEnabled(it).set(false), [{ set_enable: false }]],
  [32778, (it) => bindManualMode(it).set(true), [{ flags: { active: false } }]],
  [32778, (it) => changeProgramme(it, { conf_schedule: [1, 2] }), [{ schedule: [1, 2] }]],
])('programme %i: %s', async (kind, change, params) => {
  const { holder, sent } = start(kind, { mode: 3, ...presets }, { value: 21 });
  change(holder);
  expect(await sent()).toEqual(params);
});

test('a selected mode shows its temperature, unless only the controller knows it', async () => {
  const { holder, sent } = start(32778, { mode: 0, ...presets }, { value: 0 });
  const shown = () => [heatingModeOf(holder.record), holder.valueAt('state.value')];
  selectMode(holder, 'Economy');
  expect(shown()).toEqual(['Economy', 18]);
  selectMode(holder, 'Standart');
  const early = { ...structuredClone(holder.json), state: { value: 0 } };
  holder.applySnapshot(early);
  expect(shown()).toEqual(['Standart', null]);
  await sent();
  setOffset(holder, -1.5);
  expect(await sent()).toEqual([{ set_relative: -1.5 }]);
  holder.applySnapshot({ ...structuredClone(holder.json), state: { value: 42 } });
  expect(shown()).toEqual(['Standart', 42]);
});

test('the offset to a weather curve changes by one step, however hot the water is', async () => {
  const { holder, sent } = start(32778, { mode: 2, set_relative: 20, ...presets }, { value: 90 });
  setOffset(holder, 19.5);
  setOffset(holder, 19);
  expect(await sent()).toEqual([{ set_relative: 19.5 }, { set_relative: 19 }]);
});

test('the present mode keeps its offset when it is selected again', () => {
  const { holder } = start(32778, { mode: 3, set_relative: 1.5, ...presets }, { value: 22.5 });
  selectMode(holder, 'Comfort');
  expect(holder.valueAt('state.value')).toBe(22.5);
});

test('a programme for all circuits keeps its present temperature when a mode is selected', () => {
  const all = { wrapper_global_control_state: {} };
  const { holder } = start(32776, { mode: 1, ...presets, ...all }, { value: 55 });
  for (const mode of ['Comfort', 'Schedule', 'Standart'] as const) {
    selectMode(holder, mode);
    expect([heatingModeOf(holder.record), holder.valueAt('state.value')]).toEqual([mode, 55]);
  }
});

test('a refused mode restores mode, offset and temperature, and the user is told', async () => {
  const { holder, cloud, notices } = start(32778, { mode: 3, set_relative: 2, ...presets }, { value: 23 });
  cloud.fail('v1/task/set_prog_therm', { error: 5000010034 });
  cloud.fail('objects/get_object', 'drop');
  selectMode(holder, 'Economy');
  await settle(5);
  expect(cloud.calls.filter(({ path }) => path.includes('/task/'))).toHaveLength(1);
  const left = ['config.mode', 'config.set_relative', 'state.value'].map((path) => holder.valueAt(path));
  expect([left, notices.current?.title]).toEqual([[3, 2, 23], expect.stringContaining('5000010034')]);
});

test('all commands of a mode are sent if the app is hidden before the first answer', async () => {
  const { holder, cloud, lifecycle, sent } = start(32778, { mode: 3, ...presets }, { value: 21 });
  cloud.fail('v1/task/set_prog_therm', { late: 5000 });
  selectMode(holder, 'Economy');
  await settle(5);
  expect(cloud.calls.splice(0)).toHaveLength(1);
  lifecycle.isActive = false;
  expect(await sent()).toEqual([{ mode: 1 }]);
});

test('a programme is one of four sorts', () => {
  const sort = (cloud_type: number, config: JsonMap = {}) => programmeVariant(new ObjectRecord({ cloud_type, config }));
  const all = { wrapper_global_control_state: {} };
  expect([sort(32770), sort(32776, all), sort(32776), sort(32775), sort(32782), sort(32772)]).toEqual([
    'classic',
    'global',
    'thermostat',
    'thermostat',
    'circuit',
    undefined,
  ]);
});

test.each([
  [32778, '2.0.0', { pump_mode: 1, pump_runout_seconds: 150 }, 'Выбег по устройству нагрева 2 min 30 sec'],
  [32778, '2.0.0', { pump_mode: 3 }, 'Выбег по запросу тепла 0 min 0 sec'],
  [32778, '2.0.0', { flags: { pump_active_always: false }, pump_runout_seconds: 45 }, 'Pump runs always'],
  [32778, '1.9.0', { pump_mode: 1, flags: { pump_active_always: true } }, 'Pump runs always'],
  [32775, '2.0.0', { pump_mode: 1, pump_runout_seconds: 45 }, '45 sec'],
])('pump of %i on %s with %j: %s', (cloud_type, system_vermain, config, text) => {
  expect(pumpOverrunText(new ObjectRecord({ cloud_type, system_vermain, config }))).toBe(text);
});

test('a removed circuit leaves the list of its programme, even if it is listed twice', () => {
  expect(withoutCircuit([{ id: 1 }, { id: 2 }, { id: 1 }], 1)).toEqual([{ id: 2 }]);
});
