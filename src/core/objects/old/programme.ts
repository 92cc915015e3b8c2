import { idOrDelete, programmeCommands } from '../../api/old/commands';
import { bind, type Bound } from '../../bound';
import type { Json, JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { alwaysOn, pumpTime } from '../../model/old/circuits';
import {
  type HeatingMode,
  heatingModeOf,
  isCoolantCurve,
  isPresetMode,
  modeByCode,
  effectiveMode,
  type PresetMode,
  presetSection,
  presetValue,
  programmeVariant,
} from '../../model/old/heatingProgramme';
import { isCircuitsProgramme, isRoomProgramme } from '../../model/old/kinds';
import {
  type ProgrammeChanges,
  programmeChange,
  type ProgrammeSetting,
  settingOf,
  type SettingValue,
} from '../../model/old/programmeSettings';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { HeatingProgrammeRecord } from '../../model/old/records/programmes';
import { bindDevice } from './deviceSetting';
import type { ObjectHolder } from './objectHolder';

/** Changes settings of a heating programme by one command. Older programmes don't have these settings. */
export function changeProgramme(holder: ObjectHolder, changes: ProgrammeChanges): void {
  changeWithTarget(holder, changes, undefined);
}

/** Like `changeProgramme`, but also shows the temperature that the programme will hold, if that is known. */
function changeWithTarget(holder: ObjectHolder, changes: ProgrammeChanges, target: number | undefined): void {
  const { values, params } = programmeChange(holder.record, changes);
  if (target !== undefined) values['state.value'] = target;
  void holder.change(values, 'set_prog_therm', params, 1);
}

/** Binds a setting of a heating programme. */
export function bindProgramme<K extends ProgrammeSetting>(
  holder: ObjectHolder,
  setting: K,
): Bound<NonNullable<SettingValue<K>>> {
  return bind(
    () => settingOf(holder.record, setting) ?? undefined,
    (value) => changeProgramme(holder, { [setting]: value }),
  );
}

/** Binds whether a programme works at all. */
export function bindEnabled(holder: ObjectHolder): Bound<boolean> {
  const { record } = holder;
  if (!isCircuitsProgramme(record) && programmeVariant(record) !== 'global')
    return bindProgramme(holder, 'flags.enable');
  return bind(
    () => readJsonPath(['state', 'status', 'enabled'], holder.record.json, 'boolean'),
    (isOn) => {
      const values = { 'state.status.enabled': isOn, 'state.status.disabled': !isOn };
      void holder.change(values, 'set_prog_therm', { set_enable: isOn }, 1);
    },
  );
}

/** Binds whether the user controls the programme's devices, not the programme. */
export function bindManualMode(holder: ObjectHolder): Bound<boolean> {
  return bind(
    () => !settingOf(holder.record, 'flags.active'),
    (isOn) =>
      programmeVariant(holder.record) === 'classic'
        ? changeClassic(holder, { 'flags.active': !isOn }, { active: !isOn })
        : changeProgramme(holder, { 'flags.active': !isOn }),
  );
}

/** Binds whether the user controls the devices of all circuits of a controller. */
export function bindManualCircuits(holder: ObjectHolder): Bound<boolean> {
  return bind(
    () => !readJsonPath(['state', 'status', 'automatic_mode'], holder.record.json, 'boolean'),
    (isOn) => {
      const values = { 'state.status.automatic_mode': !isOn, 'state.status.manual_mode': isOn };
      void holder.change(values, 'set_prog_therm', { set_active: !isOn }, 1);
    },
  );
}

/** Binds for how many seconds a pump runs on; `alwaysOn` if it never stops. */
export function bindPumpTime(holder: ObjectHolder): Bound<number> {
  const set = (seconds: number) => {
    if (programmeVariant(holder.record) === 'classic') {
      holder.setValue('config.pau_therm_del_pump', seconds);
      return holder.sendAfterPause('pumpTime', () => changeClassic(holder, { pau_therm_del_pump: seconds }));
    }
    changeProgramme(holder, { 'flags.pump_active_always': seconds === alwaysOn });
    if (seconds !== alwaysOn) changeProgramme(holder, { pump_runout_seconds: seconds });
  };
  return bind(() => pumpTime(holder.record), set);
}

const classicCommand = programmeCommands.heating;
/** The next snapshot of an older programme may still be from before a change. */
const staleSnapshots = 1;

/** Binds by how much the temperature may differ from the target before an older programme acts. */
export const bindHysteresis = (holder: ObjectHolder): Bound<number> =>
  bindDevice(holder, { at: 'config.pau_therm_hyst', type: 'number', command: classicCommand, staleSnapshots });

/** Binds whether an older programme switches its heater on when others would switch it off. */
export const bindInversion = (holder: ObjectHolder): Bound<boolean> =>
  bindDevice(holder, {
    at: 'config.flags.inversion_of_control',
    type: 'flag',
    command: classicCommand,
    staleSnapshots,
  });

/** Sets the modes of a week: one for each half hour, or for each hour in an older programme. */
export function setWeek(holder: ObjectHolder, week: number[]): void {
  if (programmeVariant(holder.record) === 'classic')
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

/** Sets or removes a device that an older programme works with. */
export function setClassicDevice(
  holder: ObjectHolder,
  place: 'boil_device' | 'pump_device' | 'sensor_temperature',
  device: ObjectRecord | null,
): void {
  changeClassic(holder, { [place]: device?.json ?? null }, { [`id_${place}`]: idOrDelete(device) });
}

function changeClassic(holder: ObjectHolder, changes: JsonMap, params: JsonMap = changes): void {
  const values = Object.fromEntries(Object.entries(changes).map(([key, value]) => [`config.${key}`, value]));
  void holder.change(values, classicCommand, params, 0, { staleSnapshots });
}

/** Selects a mode: the programme holds the mode's temperature, or follows its week. */
export function selectMode(holder: ObjectHolder, mode: HeatingMode): void {
  const { record } = holder;
  if (record instanceof HeatingProgrammeRecord && programmeVariant(record) === 'classic')
    return selectClassicMode(holder, record, mode);
  const code = codeOfMode(record, mode);
  if (code === undefined) return;
  const resetsOffset = heatingModeOf(record) !== mode || isRoomProgramme(record);
  if (!resetsOffset) return void holder.change({ 'config.mode': code }, 'set_prog_therm', { mode: code }, 1);
  const values: Record<string, Json> = { 'config.mode': code, 'config.set_relative': 0 };
  // A programme for all circuits doesn't hold the temperatures of its presets.
  if (programmeVariant(record) !== 'global') values['state.value'] = targetOf(record, mode) ?? null;
  // An unknown target comes with the first snapshot after the change.
  const optionsAt = (path: string) => (values[path] === null ? { staleSnapshots: 0 } : undefined);
  void holder.change(values, 'set_prog_therm', [{ set_relative: 0 }, { mode: code }], 1, optionsAt);
}

/** The temperature that a mode holds. Only the controller knows that of the week and of a weather curve. */
function targetOf(programme: ObjectRecord, mode: HeatingMode): number | undefined {
  return mode === 'Schedule' || isCoolantCurve(programme, mode) ? undefined : presetValue(programme, mode);
}

function codeOfMode(programme: ObjectRecord, mode: HeatingMode): number | undefined {
  const code = [0, 1, 2, 3, 4, 5, 6, 7, 8].findIndex((code) => modeByCode(programme, code) === mode);
  return code < 0 ? undefined : code;
}

function selectClassicMode(holder: ObjectHolder, programme: HeatingProgrammeRecord, mode: HeatingMode): void {
  const temperatures = classicTemperatures(programme, mode);
  if (!temperatures) return;
  holder.preferMode(mode);
  const followsWeek = Number(mode === 'Schedule');
  const params: JsonMap = { control_from_schedule: followsWeek };
  if (programme.usesOpenTherm !== undefined) params.control_opentherm = Number(programme.usesOpenTherm);
  changeClassic(
    holder,
    { 'flags.control_from_schedule': followsWeek, ...temperatures },
    { ...params, ...temperatures },
  );
}

/** The temperatures that an older programme takes over with a mode. Undefined if it can't change to the mode. */
function classicTemperatures(programme: HeatingProgrammeRecord, mode: HeatingMode): JsonMap | undefined {
  if (mode === 'Schedule') return {};
  const preset = presetValue(programme, mode);
  if (preset !== undefined) return { pau_therm_value: preset };
  // "OwnValue" can do without a preset: it begins with the present target.
  const { targetValue } = programme;
  if (mode !== 'OwnValue' || targetValue === undefined) return undefined;
  return { pau_therm_value: targetValue, pau_therm_pre_usr: targetValue };
}

const classicPresetKeys = {
  Economy: 'pau_therm_pre_eco',
  Standart: 'pau_therm_pre_std',
  Comfort: 'pau_therm_pre_comf',
  OwnValue: 'pau_therm_pre_usr',
} as const;

/** Limits of temperatures, in degrees. */
const lowestClassicPreset = -40;
const lowestPreset = -55;
const highestTarget = 100;

const toTenths = (degrees: number) => Number(degrees.toFixed(1)) + 0;

/** Changes a preset of an older programme. Quick changes are sent as one command. */
function setClassicPreset(holder: ObjectHolder, mode: PresetMode, value: number): void {
  const key = classicPresetKeys[mode];
  const isInForce = () => holder.presetMode === mode;
  const wasInForce = isInForce();
  let restoreTarget = () => {};
  holder.setValue(`config.${key}`, value);
  if (wasInForce) {
    // For a moment, another mode may have the same temperature.
    holder.preferMode(mode);
    restoreTarget = holder.setValue('config.pau_therm_value', value);
  }
  holder.sendAfterPause(key, () => {
    // The programme may follow its week by now, or the cloud may have refused the mode.
    if (!isInForce()) restoreTarget();
    changeClassic(holder, { [key]: value, ...(isInForce() && { pau_therm_value: value }) });
  });
}

/** Changes the temperature of a mode, if the mode has one. */
export function setPreset(holder: ObjectHolder, mode: HeatingMode, degrees: number): void {
  const { record } = holder;
  if (!isPresetMode(mode) || presetValue(record, mode) === undefined) return;
  if (programmeVariant(record) === 'classic') {
    const preset = Math.max(degrees, lowestClassicPreset);
    return setClassicPreset(holder, mode, mode === 'OwnValue' ? toTenths(preset) : Number(preset.toFixed(2)));
  }
  const value = toTenths(Math.min(Math.max(degrees, lowestPreset), highestTarget));
  const isInForce = isRoomProgramme(record) && heatingModeOf(record) === mode;
  changeWithTarget(holder, { [`${presetSection(mode)}.value`]: value }, isInForce ? value : undefined);
}

/** The target that the controller reports, without the offset that it includes. */
function reportedTarget(holder: ObjectHolder): number | undefined {
  const target = readJsonPath(['state', 'value'], holder.record.json, 'number');
  const offset = readJsonPath([], holder.storedAt('config.set_relative'), 'number') ?? 0;
  return target === undefined ? undefined : target - offset;
}

/** Changes the offset to the temperature of the present mode. Their sum stays between 0 and 100 degrees. */
export function setOffset(holder: ObjectHolder, degrees: number): void {
  const { record } = holder;
  const mode = effectiveMode(record);
  const preset = targetOf(record, mode);
  const currentTarget = preset ?? reportedTarget(holder);
  const minOffset = currentTarget === undefined ? -highestTarget : -currentTarget;
  const maxOffset = highestTarget - (currentTarget ?? 0);
  const isTooMuch = currentTarget === undefined && degrees > highestTarget;
  const offset = isTooMuch ? 0 : toTenths(Math.min(Math.max(degrees, minOffset), maxOffset));
  changeWithTarget(holder, { set_relative: offset }, preset === undefined ? undefined : toTenths(preset + offset));
}

/** Sets or removes the device that a programme heats with. */
export function setHeater(holder: ObjectHolder, device: ObjectRecord | null): void {
  if (programmeVariant(holder.record) === 'classic') setClassicDevice(holder, 'boil_device', device);
  else changeProgramme(holder, { boil_device: device });
}
