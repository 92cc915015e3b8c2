/*
 * Simulates the heating of an old cabinet by moving the values in its records a step at a time.
 * `simulateHeating` registers a run with the home and does one at once. A run fills in missing
 * settings, then either regulates a circuit by its mode or sums up the circuits below a shared
 * programme. The records are the memory between runs: a step starts from the temperature and
 * heating flag that the last one stored. Heating against legionella is kept apart, in a map from
 * record to end time, and overrides the mode until then.
 */
import { isJsonMap, type Json, type JsonMap } from '../src/core/json/json';
import { readJsonPath, valueIn } from '../src/core/json/read';
import { classicProgramme, isKind, type KindName } from '../src/core/model/old/kinds';
import { coolantMedium, defaultCircuitSettings, modes } from './oldCircuitSettings';
import { oldTypes } from './oldCodes';
import { approach, fluctuating } from './oldDevices';
import type { OldHome } from './oldHome';
import { currentCell, nextTime } from './weeks';

/** The settings of each mode that has a temperature. */
const presetSections: Readonly<Record<number, string>> = {
  [modes.economy]: 'conf_econom',
  [modes.standard]: 'conf_standard',
  [modes.comfort]: 'conf_comfort',
  [modes.temporary]: 'conf_temporary',
};
/** The modes that the values of a week's cells stand for. */
const cellModes = [modes.economy, modes.standard, modes.comfort, modes.summer, modes.disabled];

/** The states of programmes: code and text. */
export const programmeStates = {
  manual: [3, 'Manual mode'],
  disinfecting: [18, 'Antilegionella'],
  summer: [19, 'Summer mode'],
  holdsTemperature: [20, 'Keeps the temperature'],
  heating: [21, 'Heating'],
  off: [23, 'Off'],
  inCascade: [26, 'In the cascade'],
  waitsForRequest: [30, 'Waits for a request'],
} as const;
type ProgrammeState = (typeof programmeStates)[keyof typeof programmeStates];

/** The members of a programme's record that hold its state, by dotted path. */
export const programmeStateOf = ([code, text]: ProgrammeState): JsonMap => ({
  'state.state': code,
  'lk.state': code,
  'lk.state_name': text,
});

const simulatedKinds: readonly KindName[] = ['circuit', 'heating'];

const simulatedHomes = new WeakSet<OldHome>();

/** Simulates the home's newer programmes. New ones get initial settings. */
export function simulateHeating(home: OldHome) {
  // Registers a home once. A second callback would move its temperatures two steps at a time.
  if (!simulatedHomes.has(home)) home.simulations.push(() => runProgrammes(home));
  simulatedHomes.add(home);
  // Runs on repeated calls too, so programmes added since then get their settings without waiting
  // for the next run.
  runProgrammes(home);
}

function runProgrammes(home: OldHome) {
  for (const [id, { json, parent }] of home.objects) {
    if (!simulatedKinds.some((kind) => isKind({ json }, kind)) || json.cloud_type === classicProgramme) continue;
    // `conf_comfort` stands for the whole set of settings, so a record that has it is left alone.
    if (valueIn(json, 'config.conf_comfort') === undefined) addInitialSettings(home, id, json);
    const circuits = [...home.objects.values()].filter((other) => other.parent === id);
    // Circuits of an unreachable controller aren't regulated and keep their last readings. The
    // summary of a shared programme is updated regardless.
    const isReached = home.objects.get(Number(json.id_system))?.json.system_connection_status === 1;
    // The presence of this map, not the kind, tells a shared programme from a single circuit.
    if (isJsonMap(valueIn(json, 'config.wrapper_global_control_state'))) updateProgramme(home, id, circuits);
    else if (isReached) regulate(home, id, json, parent);
  }
}

const heatsWater = ({ cloud_type: type }: JsonMap) =>
  type === oldTypes.hotWaterCircuit || type === oldTypes.boilerCircuit;

/**
 * Given settings win over the defaults. Flags are merged one by one, so a record with just
 * `antifreeze: false` still gets `enable: true`; other nested settings replace their default as a
 * whole.
 */
function addInitialSettings(home: OldHome, id: number, json: JsonMap) {
  const given = isJsonMap(json.config) ? json.config : {};
  const defaults = defaultCircuitSettings(Number(json.cloud_type));
  const flags = { ...(defaults.flags as JsonMap), ...(isJsonMap(given.flags) ? given.flags : {}) };
  json.config = { ...defaults, ...given, flags };
  home.set(id, 'state.aim_value', heatsWater(json) ? 48 : 20.5);
}

/** Until when a tank is heated against legionella. */
const disinfectedUntil = new WeakMap<JsonMap, number>();

/**
 * Lasts five minutes from the latest call. The key is the record object itself, so the entry
 * doesn't carry over to a copy of the record.
 */
export function heatAgainstLegionella(circuit: JsonMap) {
  disinfectedUntil.set(circuit, Date.now() + 5 * 60_000);
}

/** When a tank is next heated against legionella; -1 if never. */
function nextDisinfection(circuit: JsonMap): number {
  if (valueIn(circuit, 'config.flags.antilegionella') !== true) return -1;
  const read = (name: string) => Number(valueIn(circuit, `config.antilegionella_${name}`));
  const time = 3600 * read('period_new.raraz_hour') + 60 * read('period_new.raraz_minute');
  // A period of 24 hours passes on no weekday; other periods pass the stored one. The defaults
  // give 10800 seconds, which is 3:00, and weekday 7.
  return nextTime(time, read('period_hours') === 24 ? undefined : read('period_new.week_day'));
}

/**
 * The fixed id 3 gives all programmes the same reading at the same moment, between -5 and -3.
 */
const outdoorTemperature = () => fluctuating(3, -4, 1);

const isDisinfecting = (circuit: JsonMap) => (disinfectedUntil.get(circuit) ?? 0) > Date.now();

/** The mode in force. For a circuit that follows its week, that is the mode of the current cell. */
function effectiveModeOf(circuit: JsonMap): number {
  const mode = Number(valueIn(circuit, 'config.mode') ?? modes.temporary);
  if (mode !== modes.schedule) return mode;
  // A cell holds a position in `cellModes`, not a mode's code: 2 leads to comfort, whose code is
  // 3. Positions outside the list count as economy.
  return cellModes[currentCell(valueIn(circuit, 'config.conf_schedule'))] ?? modes.economy;
}

const isForCoolant = (preset: Json | undefined) => valueIn(preset, 'aim_stuff') === coolantMedium;
/**
 * Presets start with `setpoint_type` 0, so a circuit follows the curve once that is set to 1 and
 * its medium is coolant.
 */
const followsCurve = (preset: Json | undefined) => isForCoolant(preset) && valueIn(preset, 'setpoint_type') === 1;

/** The setpoint of a circuit by the settings of its mode; undefined if the circuit is off. */
function setpointOf(circuit: JsonMap, preset: Json | undefined): number | undefined {
  // Comes first, so that a tank is disinfected even if its circuit is disabled or its mode has no
  // temperature.
  if (isDisinfecting(circuit)) return Number(valueIn(circuit, 'config.antilegionella_hi_value'));
  // Undefined is distinct from a setpoint of 0: `regulate` then lets the circuit cool down.
  if (!preset || valueIn(circuit, 'config.flags.enable') === false) return undefined;
  // On the curve, the preset's own value is ignored: a shift of 5 gives 50.
  return followsCurve(preset) ? 45 + Number(valueIn(preset, 'shift') ?? 0) : Number(valueIn(preset, 'value') ?? 0);
}

/** Simulates a circuit, which keeps the temperature of its mode. */
function regulate(home: OldHome, id: number, json: JsonMap, parent: number | undefined) {
  const read = (path: string) => valueIn(json, path);
  const mode = effectiveModeOf(json);
  const preset = read(`config.${presetSections[mode] ?? ''}`);
  const setpoint = setpointOf(json, preset);
  const target = setpoint === undefined ? undefined : setpoint + Number(read('config.set_relative') ?? 0);

  const current = Number(read('state.aim_value') ?? 20);
  const wasHeating = read('state.status.heating') === true;
  // The band keeps the heating from switching at each step. With a target of 23 it starts below
  // 22.7 and goes on until 23.3.
  const isHeating = target !== undefined && current < target + (wasHeating ? 0.3 : -0.3);
  // Without a preset there is no medium to read, so the circuit's type decides.
  const heatsCoolant = preset ? isForCoolant(preset) : heatsWater(json);
  const unheated = heatsCoolant ? 25 : 18;
  const boiler = home.objects.get(Number(read('config.boil_device.->')))?.json;
  // A boiler with an error lets the circuit cool, although `isHeating` may still be true and the
  // state may still say so.
  const isUnheated = target === undefined || valueIn(boiler, 'error_description.status') === 1;
  // Aims 0.6 past the target, because a value that settled on the target would never cross the 0.3
  // band. From 20.5 with a target of 23, the step is 0.15 of the 3.1 to 23.6, which gives 21.
  const next = approach(current, isUnheated ? unheated : target + (isHeating ? 0.6 : -0.6));
  const flow = heatsCoolant ? next : approach(Number(read('state.agent_value') ?? 30), isHeating ? 48 : 32);
  const isEnabled = read('config.flags.enable') !== false;
  const setpointKind = followsCurve(preset) ? 4 : 3;

  // All values are worked out from the record before it is written. The heating flag stored here
  // feeds the band in the next run and the count in `updateProgramme`; with `active` false it
  // stays false.
  home.setAll(id, {
    ...programmeStateOf(circuitState(json, mode, isHeating)),
    'state.value': Number((target ?? 0).toFixed(1)),
    'state.aim_value': next,
    'state.aim_type': heatsCoolant ? 1 : 2,
    'state.agent_value': flow,
    'state.air_value': heatsCoolant ? fluctuating(id, 21, 0.3) : next,
    'state.out_value': outdoorTemperature(),
    'state.mode_effective': mode,
    'state.setpoint_description': target === undefined ? 0 : setpointKind,
    'state.status.heating': isHeating && read('config.flags.active') !== false,
    'state.status.enabled': isEnabled,
    'state.status.disabled': !isEnabled,
    'state.status.thermostat_heat_request': read('config.thermostat.device') ? 2 : 0,
    'state.in_heat_request_value': json.cloud_type === oldTypes.boilerCircuit ? 60 : 0,
    'state.out_heat_request_value': isHeating && parent ? Math.round(flow + 5) : 0,
    'config.antilegionella_next_launch': nextDisinfection(json),
  });
}

/**
 * The first match wins: disinfection hides a disabled circuit, and waiting for a request hides
 * both heating and holding. `in_cascade` is set by `updateProgramme`.
 */
function circuitState(circuit: JsonMap, effectiveMode: number, isHeating: boolean): ProgrammeState {
  if (isDisinfecting(circuit)) return programmeStates.disinfecting;
  if (valueIn(circuit, 'config.flags.enable') === false) return programmeStates.off;
  if (valueIn(circuit, 'config.flags.active') === false) return programmeStates.manual;
  if (effectiveMode === modes.summer) return programmeStates.summer;
  if (effectiveMode === modes.disabled) return programmeStates.off;
  if (valueIn(circuit, 'config.auto_mode_conf.control_mode') === 1) return programmeStates.waitsForRequest;
  if (!isHeating) return programmeStates.holdsTemperature;
  return valueIn(circuit, 'config.in_cascade') === true ? programmeStates.inCascade : programmeStates.heating;
}

/** Updates the programme of all circuits: its counts and its state. */
function updateProgramme(home: OldHome, id: number, circuits: readonly { json: JsonMap }[]) {
  const countWith = (path: string, value: Json) => circuits.filter(({ json }) => valueIn(json, path) === value).length;
  const heatingCount = countWith('state.status.heating', true);
  const manualCount = countWith('config.flags.active', false);
  // Subtracts the disabled ones, so a circuit without the flag counts as enabled, as it does in
  // `regulate`. Four circuits with one disabled give 3.
  const enabledCount = circuits.length - countWith('config.flags.enable', false);
  const cascadeIds = readJsonPath(['config', 'boiler_cascade', 'list'], home.objects.get(id)?.json, 'list') ?? [];
  // Has to come before the summary below, which counts these marks. Writing false as well clears
  // the mark of a circuit that has left the cascade.
  for (const { json } of circuits) home.set(Number(json.id), 'config.in_cascade', cascadeIds.includes(json.id!));
  const temperature = readJsonPath(['state', 'aim_value'], home.objects.get(id)?.json, 'number') ?? 50;
  const state = heatingCount ? programmeStates.heating : programmeStates.holdsTemperature;
  // The temperature swings around 55, as its aim switches between 56 and 54. From 50 it goes to
  // 50.9, which is 0.15 of the gap of 6.
  home.setAll(id, {
    'config.wrapper_global_control_state': {
      amount_circuits: circuits.length,
      amount_enabled_circuits: enabledCount,
      amount_hand_mode_circuits: manualCount,
      amount_circuits_in_cascade: countWith('config.in_cascade', true),
    },
    ...programmeStateOf(state),
    'lk.cascade_state': state[0],
    'lk.cascade_state_name': heatingCount ? 'Running' : 'Waiting',
    'state.status.heating': heatingCount > 0,
    'state.value': 55,
    'state.aim_value': approach(temperature, temperature < 55 ? 56 : 54),
    'state.out_value': outdoorTemperature(),
  });
}
