/*
 * Builds the settings that a circuit or newer programme starts with when its record brings none.
 * The type decides a few things: the preset temperatures, whether they count for air or coolant,
 * the upper coolant limit, the legionella flag and the mode of heat requests. The rest is the same
 * for all types. The simulation in `oldHeating.ts` merges the result beneath the settings a record
 * already has, then reads temperatures, flags and the week from it.
 */
import type { JsonMap } from '../src/core/json/json';
import { oldTypes } from './oldCodes';
import { sampleWeek } from './weeks';

/** The modes of circuits and of newer programmes. */
export const modes = {
  summer: 0,
  economy: 1,
  standard: 2,
  comfort: 3,
  temporary: 4,
  schedule: 5,
  disabled: 7,
} as const;

/**
 * Zero is a real value here, so test for it with `===`. A truthiness check would confuse a coolant
 * preset with one that has no `aim_stuff`.
 */
export const coolantMedium = 0;
const airMedium = 1;
/** The code for regulation by the room's temperature. */
const thermostat = 4;

/**
 * The order is the contract: `defaultCircuitSettings` takes the four numbers apart by position.
 * They need not rise, as the temporary one shows: it is 20 for air, below the standard 21.
 */
type PresetTemperatures = readonly [economy: number, standard: number, comfort: number, temporary: number];
/**
 * The fallback for a type without an entry in `coolantTemperatures`, so mixing and direct circuits
 * get these too.
 */
const airTemperatures: PresetTemperatures = [18, 21, 23, 20];
/** For the types of circuits that heat their coolant to a temperature, not the air. */
const coolantTemperatures: Readonly<Record<number, PresetTemperatures>> = {
  [oldTypes.hotWaterCircuit]: [45, 50, 55, 60],
  [oldTypes.boilerCircuit]: [45, 55, 65, 50],
};

/** The initial "config" of a circuit or of a newer programme. */
export function defaultCircuitSettings(type: number): JsonMap {
  // Narrower than "not air": a boiler circuit heats coolant as well, but gets neither the
  // legionella flag nor request mode 3.
  const isWater = type === oldTypes.hotWaterCircuit;
  // Membership in the table is the test, so adding a type there also changes its medium and raises
  // its `agent_limit.max` from 60 to 80.
  const heatsAir = coolantTemperatures[type] === undefined;
  const [economy, standard, comfort, temporary] = coolantTemperatures[type] ?? airTemperatures;
  // Each call makes a separate object, so the four presets can be edited independently. For a
  // boiler circuit, `preset(comfort)` has value 65 and `aim_stuff` 0; for a room programme it has
  // value 23, `aim_stuff` 1 and `tune` 4.
  const preset = (value: number): JsonMap => ({
    value,
    aim_stuff: heatsAir ? airMedium : coolantMedium,
    setpoint_type: 0,
    tune: type === oldTypes.roomProgramme ? thermostat : 0,
    pid_set: false,
    hyst: 0.5,
    otc_line: 5,
    shift: 0,
    thermostat_status: false,
  });
  // `runProgrammes` takes a missing `conf_comfort` as the sign that settings were never filled in,
  // so this member has to stay. The nested objects are new on each call, which keeps an edit in
  // one record from reaching another.
  return {
    mode: modes.comfort,
    set_relative: 0,
    conf_econom: preset(economy),
    conf_standard: preset(standard),
    conf_comfort: preset(comfort),
    conf_temporary: preset(temporary),
    conf_pid: { xp: 20, ti: 15, td: 0 },
    conf_schedule: sampleWeek(0, 2, 48),
    flags: {
      enable: true,
      active: true,
      auto_activate: true,
      hot_water_priority: false,
      accept_heat_requests: true,
      inverse: false,
      allow_disable_heat: true,
      pump_active_always: false,
      pump_antijam: true,
      use_otc_agent_limit: false,
      antifreeze: true,
      antilegionella: isWater,
    },
    flags_extend: { agent_sensor_is_floor: false },
    auto_activate_delay_minutes: 60,
    notify: { emergency: true, stable: false },
    control_devices_settings: { control_type: 0, valve_full_open_seconds: 120 },
    regulation_hysteresis: 1,
    pid_regulation: { mode: 0, pwm_period_minutes: 10, min_active_seconds: 30 },
    wait_heat_request_before_off_seconds: 300,
    error_inverse_mode: false,
    reserv_setpoint: 55,
    turn_on_if_error: true,
    turn_on_if_no_link: true,
    turn_on_if_other: false,
    pump_mode: 1,
    pump_runout_seconds: 150,
    pump_inverse_mode: false,
    pump_antijam: { period_hours: 168, active_seconds: 30 },
    warm_period: { status: false, raraz_month: 5, raraz_day: 15, end_month: 9, end_day: 15 },
    agent_limit: {
      min: 25,
      max: heatsAir ? 60 : 80,
      control_lower_coolant: false,
      delta_min: 2,
      control_lower_coolant_in_summer_mode: false,
      control_upper_coolant: true,
      delta_max: 2,
      otc_line: 5,
      otc_shift: 0,
    },
    otc_editable_points: [
      { aim_value: 75, out_value: -30 },
      { aim_value: 55, out_value: -5 },
      { aim_value: 30, out_value: 20 },
    ],
    auto_mode_conf: {
      allow_auto_mode: false,
      control_mode: 0,
      warm_weather_mode: { active: true, mode: modes.summer, temperature: 15 },
      cold_weather_mode: { active: false, mode: modes.comfort, temperature: -15 },
    },
    thermostat: { enabled: false, device: null, thermostat_mode: 1 },
    heat_request: {
      mode: isWater ? 3 : 2,
      temperature: 70,
      correction: 5,
      receiver: null,
      delay_raraz_heating_request: 3,
      hr_delay_down: 1,
      delay_stop_heating_request: 2,
    },
    antifreeze: { lo_value: 5, hi_value: 10 },
    delay_emergency_mode_minutes: 5,
    crash_inverse_mode: false,
    conf_crash: { active_minutes: 15, period_minutes: 30, mixer_open_percent: 30, value_bypass: 50 },
    antilegionella_hi_value: 65,
    antilegionella_period_hours: 168,
    ...Object.fromEntries(
      ['antilegionella_period', 'antilegionella_period_new'].map((name) => [
        name,
        { week_day: 7, raraz_hour: 3, raraz_minute: 0, delay_minutes: 30, max_worktime_minutes: 120 },
      ]),
    ),
    agent_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    air_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    out_sensors_group: { sensor0: null, sensor1: null, calc: 1 },
    boil_device: null,
    pump_device: null,
    error_device: null,
    crash_device: null,
  };
}
