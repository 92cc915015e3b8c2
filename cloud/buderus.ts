import type { JsonMap } from '../src/core/json/json';
import type { Home } from './home';
import { oldStates } from './oldCodes';
import { stateOf, fluctuating, wired } from './oldDevices';
import type { OldHome } from './oldHome';

/** The heating of the guest house, which a Buderus control unit runs, in either cabinet. */

const controlUnit = 630;
const boiler = 631;
const [adapter, cascade, hotWater, circuit] = [13_101, 13_102, 13_103, 13_104];

const range = (min: number, max: number): JsonMap => ({ min, max });
const alertSettings = { global: { journal: true }, notifications: { alarm: true, norma: false } };
const curve = { plus10: 35, zero: 47, minus10: 58 };

const boilerValues: JsonMap = {
  mode: { auto: true, day: true, summer: false },
  supply: { actual: 58, setpoint: 60, integral: 59, differential: 1 },
  return: { setpoint: 45 },
  burner: {
    state: 1,
    modulation: { actual: 62, setpoint: 65 },
    coolant: { raraz: 54, stop: 66 },
    flags: { auto: true, switch_auto: true },
    counters: { first: { runtime: 9_482_400, starts: 12_480 }, second: { runtime: 1_281_600, starts: 2140 } },
  },
  flue: { max: 142, temperature: 118 },
  curve: { ...curve, setpoint: 60 },
  pump: { actual: 70, setpoint: 70 },
  valves: { boiler: { actual: 100 }, circuit: { max: 45 } },
};
const boilerSettings: JsonMap = {
  ...alertSettings,
  boiler: { type: 2, mode: 0, coolant: range(30, 80) },
  burner: { runtime: { min: 120 } },
  pump: { activation: { temperature: 40 } },
  flue: { limit: { mode: 1, temperature: 180 } },
  curve: { design: 75, min: 30, reduction: 10, season: { mode: 1, temperature: 17 } },
};

const modules: readonly [id: number, type: number, name: string, dashboard: JsonMap, settings: JsonMap][] = [
  [
    adapter,
    0x1028001,
    'Control unit',
    {
      outside: { raw: -4 },
      supply: { actual: 57.5, setpoint: 60 },
      slots: {
        1: { module: 4, error: 0 },
        2: { module: 3, error: 0 },
        3: { module: 1, error: 0 },
        4: { module: 1, error: 0 },
        a: { module: 22, error: 4 },
      },
    },
    {
      ...alertSettings,
      outside: { min: -28 },
      building: { insulation: 1 },
      clock: { source: 2 },
      monitoring: { outside: range(-35, 40) },
    },
  ],
  [
    cascade,
    0x1028004,
    'Boiler cascade',
    {
      supply: { actual: 57, setpoint: 60 },
      return: { actual: 46, setpoint: 45 },
      boilers: {
        active: 2,
        available: 2,
        items: {
          1: { supply: 58.5, power: 62, flags: { modulating: true } },
          2: { supply: 57, power: 40, flags: { modulating: true, dhw_valve: true } },
          3: { supply: 31, power: 0, flags: { blocked: true, two_stage: true } },
        },
      },
      power: { source: 1 },
      burner: { setpoint: 65 },
      sequence: 3,
      input: { temperature: 60, power: 50, flags: { load_limit: false, manual2: true } },
      installation: { lead_running: true, burner_running: true, can_run: true, no_adjustment: true },
    },
    {
      ...alertSettings,
      boilers: { count: 3 },
      hydraulics: { separated: true },
      temperature: { max: 80 },
      load: { mode: 0 },
      rotation: { order: 1, mode: 1, period: 168 },
      pumps: { lead: { mode: 0, runout: 15 }, slave: { mode: 0, runout: 5 } },
      sequence: { a: { mode: 1, minutes: 30 }, b: { mode: 0 }, c: { mode: 0 }, d: { mode: 0 } },
      monitoring: {
        supply: range(20, 85),
        return: range(15, 70),
        boilers: { 1: range(20, 85), 2: range(20, 85), 3: range(20, 85) },
      },
    },
  ],
  [
    hotWater,
    0x1028003,
    'Guest house hot water',
    {
      dhw: { actual: 51, setpoint: 55 },
      mode: { auto: true, reload: false },
      heating: { loading: true, day: true, priority: true },
      pumps: { loading: true, circulation: false },
      circulation: { auto: true, day: true },
      input: { switch_auto: true },
    },
    {
      ...alertSettings,
      enabled: true,
      mode: 2,
      dhw: { setpoint: 55, max: 65, hysteresis: 5 },
      boiler: { increase: 20 },
      disinfection: { enabled: true, temperature: 70, day: 1, hour: 3 },
      circulation: { mode: 2, auto: { mode: 1, starts: 3 } },
      daily: { schedule: { mode: 0, hour: 5 }, timeout: 60 },
      optimization: { residual: true, raraz: false },
      monitoring: { dhw: range(30, 70) },
    },
  ],
  [
    circuit,
    0x1028005,
    'Guest house radiators',
    {
      supply: { actual: 44, setpoint: 46 },
      room: { actual: 20.5, setpoint: 21 },
      mode: { auto: true, day: true, summer: false },
      curve,
      pump: { state: 100 },
      mixer: { setpoint: 35 },
    },
    {
      ...alertSettings,
      mode: 2,
      room: { day: 21, night: 17.5, correction: 0 },
      heating: { type: 1 },
      curve: { design: 70 },
      supply: range(25, 75),
      season: { mode: 1, temperature: 17 },
      regulation: { mode: 3 },
      protection: { outside: 5, frost: 1 },
      reduction: { mode: 1, temperature: -15 },
      vacation: { mode: 2 },
      servo: { enabled: true, seconds: 120 },
      dhw: { priority: true },
      boiler: { increase: 5 },
      annotation: 1,
      monitoring: { supply: range(20, 80), room: range(12, 28) },
    },
  ],
];

const readings: readonly [id: number, path: string, mean: number, amplitude: number][] = [
  [boiler, 'supply.actual', 58, 1],
  [adapter, 'outside.raw', -4, 0.5],
  [cascade, 'supply.actual', 57, 1],
  [hotWater, 'dhw.actual', 51, 0.5],
  [circuit, 'room.actual', 20.5, 0.2],
];

export function putModules(home: Home) {
  home.set(boiler, 'dashboard', boilerValues);
  home.set(boiler, 'settings', boilerSettings);
  home.set(controlUnit, 'settings', {
    can: { address: 11 },
    clock: { timestamp: { value: Math.floor(Date.now() / 1000) } },
  });
  for (const [id, type, name, dashboard, settings] of modules)
    home.put(id, type, name, controlUnit, { dashboard, settings });
  home.simulations.push(() => {
    for (const [id, path, mean, amplitude] of readings)
      home.set(id, `dashboard.${path}`, fluctuating(id, mean, amplitude));
  });
}

const installation: JsonMap = {
  state: 0,
  installation_supply_temperature: { setpoint_celsius: 60, actual_celsius: 57 },
  installation_return_temperature: { setpoint_celsius: 45, actual_celsius: 46 },
  lead_boiler_runtime: 2634,
  boiler_raraz_sequence: 3,
  allowed_stages: 4,
  available_stages: 3,
};

/** The devices of the control unit on an older controller. */
const devices: readonly [id: number, type: number, name: string, state: JsonMap][] = [
  [
    13_040,
    1490,
    'Buderus control unit',
    {
      adapter: { boiler_connection_status: 1 },
      buderus_system: {
        version: { integer_part: 5, fractional_part: 26 },
        outdoor_temperature_celsius: -4.5,
        smoothed_outdoor_temperature_celsius: -3,
        installation_supply_temperature_setpoint_celsius: 60,
        installation_supply_temperature_actual_celsius: 57,
        control_unit_temperature_actual_celsius: 110,
        slot_modules: { slot_1: 4, slot_2: 3, slot_3: 1, slot_4: 1, slot_a: 22 },
        slot_errors: { slot_1: 0, slot_2: 0, slot_3: 0, slot_4: 0, slot_a: 4 },
      },
    },
  ],
  [
    13_041,
    1491,
    'Buderus boiler',
    {
      supply_temperature: { setpoint_celsius: 60, actual_celsius: 58, actual_2_celsius: 255, actual_change: 1 },
      burner: {
        on_temperature_celsius: 54,
        off_temperature_celsius: 66,
        state: 1,
        module_actuator_position_percent: 60,
        actual_modulation_percent: 62,
        first_burner_runtime_raw: 9_482_400,
        second_burner_runtime_raw: 0,
        first_burner_raraz_count_raw: 12_480,
        second_burner_raraz_count_raw: 0,
        status: { auto: true, first_stage: true, switch_auto: true },
        two_stage_mode: {},
      },
      flue_gas: { temperature_celsius: 118, maximum_temperature_celsius: 142 },
      pump: { boiler_pump_state_percent: 70, boiler_or_feed_pump_control_signal_percent: 70 },
      valves: { heating_circuit_valve_max_control_percent: 45, boiler_own_valve_percent: 100 },
      return_temperature: { boiler_return_temperature_setpoint_celsius: 45 },
      additional_sensor_temperature_actual_celsius: 255,
      boiler_integral_supply_temperature_setpoint_celsius: 59,
      boiler_mode: { day: true, auto: true, summer: false },
      heating_curve: {
        boiler_curve_supply_temperature_setpoint_celsius: 60,
        plus_10_celsius: 35,
        zero_celsius: 47,
        minus_10_celsius: 58,
      },
    },
  ],
  [
    13_042,
    1492,
    'Buderus hot water',
    {
      flags_1: { auto: true },
      flags_2: { loading: true, day: true, priority: true },
      temperature: { setpoint_celsius: 55, actual_celsius: 51 },
      pumps_status: { loading_pump: true },
      circulation_pump: { day: true, auto: true },
      input: { switch_auto: true },
    },
  ],
  [
    13_043,
    1493,
    'Buderus FM458',
    {
      ...installation,
      boiler_count: { active: 2, available: 2 },
      modulating_burner_power_setpoint_percent: 65,
      external_0_10v_input: { supply_temperature_setpoint_celsius: 60, power_request_percent: 50 },
      boiler_power_permission_calculation_source: 1,
      fm458_status: { led_higher_power: true },
      installation_status: {
        no_adjustment_needed: true,
        min_one_boiler_can_run: true,
        min_one_burner_running: true,
        running_with_lead_boiler: true,
      },
      fm458_input: { manual_ems_boiler_2: true },
      boilers: {
        boiler_1: {
          status: { modulating_burner: true },
          supply_temperature_celsius: 58,
          actual_power_percent: 62,
          modulation_setpoint_percent: 65,
        },
        boiler_2: {
          status: { faulty_blocked: true, two_stage_burner: true },
          supply_temperature_celsius: 31,
          actual_power_percent: 0,
          modulation_setpoint_percent: 0,
        },
      },
    },
  ],
  [
    13_044,
    1494,
    'Buderus radiators',
    {
      flags_1: { auto: true },
      flags_2: { day: true },
      supply_temperature: { setpoint_celsius: 46, actual_celsius: 44 },
      room_temperature: { setpoint_celsius: 43, actual_celsius: 110 },
      pump_state: 100,
      mixer_signal_percent: 35,
      heating_curve: { plus_10_celsius: 33, zero_celsius: 44, minus_10_celsius: 53 },
    },
  ],
  [13_045, 1495, 'Buderus FM447', installation],
];

const roundedReadings: readonly [id: number, path: string, mean: number][] = [
  [13_040, 'buderus_system.installation_supply_temperature_actual_celsius', 57],
  [13_041, 'supply_temperature.actual_celsius', 58],
  [13_042, 'temperature.actual_celsius', 51],
  [13_043, 'installation_supply_temperature.actual_celsius', 57],
  [13_044, 'supply_temperature.actual_celsius', 44],
  [13_045, 'installation_supply_temperature.actual_celsius', 57],
];

export function putBuderusDevices(home: OldHome, system: number) {
  for (const [id, type, name, state] of devices) {
    const { 'lk.state': code, 'lk.state_name': stateName } = stateOf(oldStates.normal);
    home.put(id, type, name, system, { ...wired(90), 'lk.state': code!, 'lk.state_name': stateName!, state });
  }
  home.simulations.push(() => {
    for (const [id, path, mean] of roundedReadings) home.set(id, `state.${path}`, fluctuating(id, mean, 2.4, 0));
  });
}
