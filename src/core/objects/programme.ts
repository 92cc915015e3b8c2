import { idOrDelete, programmeCommands } from '../api/commands';
import { bind, type Bound } from '../bound';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { alwaysOn, pumpTime } from '../model/circuits';
import {
  type HeatingMode,
  heatingModeOf,
  isCoolantCurve,
  isPresetMode,
  modeByCode,
  modeInForce,
  type PresetMode,
  presetSection,
  presetValue,
  programmeSort,
} from '../model/heatingProgramme';
import { isCircuitsProgramme, isRoomProgramme } from '../model/kinds';
import {
  type ProgrammeChanges,
  programmeChange,
  type ProgrammeSetting,
  settingOf,
  type SettingValue,
} from '../model/programmeSettings';
import type { ObjectRecord } from '../model/records/objectRecord';
import { HeatingProgrammeRecord } from '../model/records/programmes';
import { bindDevice } from './deviceSetting';
import type { ObjectHolder } from './objectHolder';

/** Changes settings of a heating programme, in one command. Older programmes have none of them. */
export function changeProgramme(holder: ObjectHolder, changes: ProgrammeChanges): void {
  changeWithTarget(holder, changes, undefined);
}

/** The same where the temperature that the programme will hold is known already. */
function changeWithTarget(holder: ObjectHolder, changes: ProgrammeChanges, target: number | undefined): void {
  const { values, params } = programmeChange(holder.record, changes);
  if (target !== undefined) values['state.value'] = target;
  void holder.change(values, 'set_prog_therm', params, 1);
}

/** One setting of a heating programme, for the kit's rows. */
export function bindProgramme<K extends ProgrammeSetting>(
  holder: ObjectHolder,
  setting: K,
): Bound<NonNullable<SettingValue<K>>> {
  return bind(
    () => settingOf(holder.record, setting) ?? undefined,
    (value) => changeProgramme(holder, { [setting]: value }),
  );
}

/** Whether a programme works at all. */
export function bindEnabled(holder: ObjectHolder): Bound<boolean> {
  const { record } = holder;
  if (!isCircuitsProgramme(record) && programmeSort(record) !== 'global') return bindProgramme(holder, 'flags.enable');
  return bind(
    () => readJsonPath(['state', 'status', 'enabled'], holder.record.json, 'boolean'),
    (isOn) => {
      const values = { 'state.status.enabled': isOn, 'state.status.disabled': !isOn };
      void holder.change(values, 'set_prog_therm', { set_enable: isOn }, 1);
    },
  );
}

/** Whether the user, and not the programme, decides what its devices do. */
export function bindManualMode(holder: ObjectHolder): Bound<boolean> {
  return bind(
    () => !settingOf(holder.record, 'flags.active'),
    (isOn) =>
      programmeSort(holder.record) === 'classic'
        ? changeClassic(holder, { 'flags.active': !isOn }, { active: !isOn })
        : changeProgramme(holder, { 'flags.active': !isOn }),
  );
}

/** The same for all circuits of a controller at once. */
export function bindManualCircuits(holder: ObjectHolder): Bound<boolean> {
  return bind(
    () => !readJsonPath(['state', 'status', 'automatic_mode'], holder.record.json, 'boolean'),
    (isOn) => {
      const values = { 'state.status.automatic_mode': !isOn, 'state.status.manual_mode': isOn };
      void holder.change(values, 'set_prog_therm', { set_active: !isOn }, 1);
    },
  );
}

/** For how many seconds a pump runs on; `alwaysOn` for one that never stops. */
export function bindPumpTime(holder: ObjectHolder): Bound<number> {
  const set = (seconds: number) => {
    if (programmeSort(holder.record) === 'classic') {
      holder.setValue('config.pau_therm_del_pump', seconds);
      return holder.sendAfterPause('pumpTime', () => changeClassic(holder, { pau_therm_del_pump: seconds }));
    }
    changeProgramme(holder, { 'flags.pump_active_always': seconds === alwaysOn });
    if (seconds !== alwaysOn) changeProgramme(holder, { pump_runout_seconds: seconds });
  };
  return bind(() => pumpTime(holder.record), set);
}

const classicCommand = programmeCommands.heating;
/** An older programme's next copy may still be from before a change. */
const copies = 1;

/** By how much the temperature of an older programme may differ before it acts. */
export const bindHysteresis = (holder: ObjectHolder): Bound<number> =>
  bindDevice(holder, { at: 'config.pau_therm_hyst', type: 'number', command: classicCommand, copies });

/** Whether the heater of an older programme is on where others are off. */
export const bindInversion = (holder: ObjectHolder): Bound<boolean> =>
  bindDevice(holder, { at: 'config.flags.inversion_of_control', type: 'flag', command: classicCommand, copies });

/** A mode for each half hour of the week, or for each hour of an older programme's. */
export function setWeek(holder: ObjectHolder, week: number[]): void {
  if (programmeSort(holder.record) === 'classic')
    void holder.changeWhole('config.pau_therm_time', week, classicCommand, (pau_therm_time) => ({ pau_therm_time }), 0);
  else
    void holder.changeWhole(
      'config.conf_schedule',
      week,
      'set_prog_therm',
      (conf_schedule) => programmeChange(holder.record, { conf_schedule }).params,
      1,
    );
}

/** Gives an older programme a device to work with, or none. */
export function setClassicDevice(
  holder: ObjectHolder,
  place: 'boil_device' | 'pump_device' | 'sensor_temperature',
  device: ObjectRecord | null,
): void {
  changeClassic(holder, { [place]: device?.json ?? null }, { [`id_${place}`]: idOrDelete(device) });
}

function changeClassic(holder: ObjectHolder, changes: JsonMap, params: JsonMap = changes): void {
  const values = Object.fromEntries(Object.entries(changes).map(([key, value]) => [`config.${key}`, value]));
  void holder.change(values, classicCommand, params, 0, { copies });
}

/** Lets a programme hold the temperature of a mode, or follow its week. */
export function selectMode(holder: ObjectHolder, mode: HeatingMode): void {
  const { record } = holder;
  if (record instanceof HeatingProgrammeRecord && programmeSort(record) === 'classic')
    return selectClassicMode(holder, record, mode);
  const code = codeOf(record, mode);
  if (code === undefined) return;
  const isReset = heatingModeOf(record) !== mode || isRoomProgramme(record);
  const values: Record<string, Json> = { 'config.mode': code, ...(isReset && { 'config.set_relative': 0 }) };
  // What the week or the weather asks for now, only the controller knows.
  const isOpen = mode === 'Schedule' || isCoolantCurve(record, mode);
  const target = isOpen ? undefined : presetValue(record, mode);
  // A programme over all circuits doesn't hold the temperatures of its presets.
  const holdsPreset = programmeSort(record) !== 'global';
  if (holdsPreset && isReset) values['state.value'] = target ?? null;
  const params: JsonMap[] = [...(isReset ? [{ set_relative: 0 }] : []), { mode: code }];
  // The first copy from after the change tells what isn't known here.
  void holder.change(values, 'set_prog_therm', params, 1, (path) =>
    values[path] === null ? { copies: 0 } : undefined,
  );
}

function codeOf(programme: ObjectRecord, mode: HeatingMode): number | undefined {
  const code = [0, 1, 2, 3, 4, 5, 6, 7, 8].findIndex((code) => modeByCode(programme, code) === mode);
  return code < 0 ? undefined : code;
}

function selectClassicMode(holder: ObjectHolder, programme: HeatingProgrammeRecord, mode: HeatingMode): void {
  const followsWeek = mode === 'Schedule';
  const { usesOpenTherm, targetValue } = programme;
  const preset = presetValue(programme, mode);
  // Only the own temperature needs none: it begins with the one in force.
  const value = preset ?? (mode === 'OwnValue' ? targetValue : undefined);
  if (!followsWeek && value === undefined) return;
  holder.preferMode(mode);
  const flags = {
    control_from_schedule: Number(followsWeek),
    ...(usesOpenTherm !== undefined && { control_opentherm: Number(usesOpenTherm) }),
  };
  const temperatures: JsonMap = {
    ...(!followsWeek && { pau_therm_value: value! }),
    ...(preset === undefined && !followsWeek && { pau_therm_pre_usr: value! }),
  };
  changeClassic(
    holder,
    { 'flags.control_from_schedule': flags.control_from_schedule, ...temperatures },
    { ...flags, ...temperatures },
  );
}

const classicKeys = {
  Economy: 'pau_therm_pre_eco',
  Standart: 'pau_therm_pre_std',
  Comfort: 'pau_therm_pre_comf',
  OwnValue: 'pau_therm_pre_usr',
} as const;

const toTenths = (degrees: number) => Number(degrees.toFixed(1)) + 0;

/** An older programme gets what a quick hand has set in one command. */
function setClassicPreset(holder: ObjectHolder, mode: PresetMode, value: number): void {
  const key = classicKeys[mode];
  const isInForce = () => holder.presetMode === mode;
  const holdsIt = isInForce();
  let takeBack = () => {};
  holder.setValue(`config.${key}`, value);
  if (holdsIt) {
    // Another mode may have the same temperature for a moment.
    holder.preferMode(mode);
    takeBack = holder.setValue('config.pau_therm_value', value);
  }
  holder.sendAfterPause(key, () => {
    // The programme may have gone over to its week, or the cloud refused the mode.
    if (!isInForce()) takeBack();
    changeClassic(holder, { [key]: value, ...(isInForce() && { pau_therm_value: value }) });
  });
}

/** Changes the temperature that a mode stands for. One without a temperature stays so. */
export function setPreset(holder: ObjectHolder, mode: HeatingMode, degrees: number): void {
  const { record } = holder;
  if (!isPresetMode(mode) || presetValue(record, mode) === undefined) return;
  if (programmeSort(record) === 'classic') return setClassicPreset(holder, mode, toTenths(Math.max(degrees, -40)));
  const value = toTenths(Math.min(Math.max(degrees, -55), 100));
  const isHeld = isRoomProgramme(record) && heatingModeOf(record) === mode;
  changeWithTarget(holder, { [`${presetSection(mode)}.value`]: value }, isHeld ? value : undefined);
}

/** Changes what is added to the temperature of the mode in force; the sum stays between 0 and 100 degrees. */
export function setOffset(holder: ObjectHolder, degrees: number): void {
  const { record } = holder;
  const mode = modeInForce(record);
  const preset = isCoolantCurve(record, mode) ? undefined : presetValue(record, mode);
  const held = preset ?? readJsonPath(['state', 'value'], record.json, 'number');
  const lowest = held === undefined ? -100 : -held;
  const isTooMuch = held === undefined && degrees > 100;
  const offset = isTooMuch ? 0 : toTenths(Math.min(Math.max(degrees, lowest), 100 - (held ?? 0)));
  changeWithTarget(holder, { set_relative: offset }, preset === undefined ? undefined : toTenths(preset + offset));
}

/** Gives a programme the device that it heats with, or none. */
export function setHeater(holder: ObjectHolder, device: ObjectRecord | null): void {
  if (programmeSort(holder.record) === 'classic') setClassicDevice(holder, 'boil_device', device);
  else changeProgramme(holder, { boil_device: device });
}
