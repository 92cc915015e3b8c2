import { bind, type Bound } from '../bound';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import {
  type HeatingMode,
  heatingModeOf,
  isCoolantCurve,
  isPresetMode,
  modeByCode,
  presetSection,
  presetValue,
  programmeSort,
} from '../model/heatingProgramme';
import { kindCodeOf } from '../model/kinds';
import {
  type ProgrammeChanges,
  programmeChange,
  type ProgrammeSetting,
  settingOf,
  type SettingValue,
} from '../model/programmeSettings';
import type { ObjectRecord } from '../model/records/objectRecord';
import { HeatingProgrammeRecord } from '../model/records/programmes';
import type { ObjectHolder } from './objectHolder';

/** Changes settings of a heating programme, in one command. Older programmes have none of them. */
export function changeProgramme(holder: ObjectHolder, changes: ProgrammeChanges): void {
  const { values, params } = programmeChange(holder.record, changes);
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
  if (kindCodeOf(holder.record) !== 32776) return bindProgramme(holder, 'flags.enable');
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
    (isOn) => changeProgramme(holder, { 'flags.active': !isOn }),
  );
}

/** Changes an older programme. Its next copy may still be from before. */
function changeClassic(holder: ObjectHolder, changes: JsonMap, params: JsonMap = changes): void {
  const values = Object.fromEntries(Object.entries(changes).map(([key, value]) => [`config.${key}`, value]));
  void holder.change(values, 'send_heating_program_3x_system', params, 0, { copies: 1 });
}

/** Lets a programme hold the temperature of a mode, or follow its week. */
export function selectMode(holder: ObjectHolder, mode: HeatingMode): void {
  const { record } = holder;
  if (record instanceof HeatingProgrammeRecord && programmeSort(record) === 'classic')
    return selectClassicMode(holder, record, mode);
  const code = codeOf(record, mode);
  if (code === undefined) return;
  if (heatingModeOf(record) !== mode || kindCodeOf(record) === 32775) changeProgramme(holder, { set_relative: 0 });
  const { values, params } = programmeChange(record, { mode: code });
  // What the week or the weather asks for now, only the controller knows.
  const value = mode === 'Schedule' || isCoolantCurve(record, mode) ? undefined : presetValue(record, mode);
  if (value !== undefined) values['state.value'] = value;
  void holder.change(values, 'set_prog_therm', params, 1);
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

/** Changes the temperature that a mode stands for. One without a temperature stays so. */
export function setPreset(holder: ObjectHolder, mode: HeatingMode, degrees: number): void {
  const { record } = holder;
  if (!isPresetMode(mode) || presetValue(record, mode) === undefined) return;
  if (programmeSort(record) === 'classic') {
    const value = toTenths(Math.max(degrees, -40));
    const isInForce = holder.presetMode === mode;
    return changeClassic(holder, { [classicKeys[mode]]: value, ...(isInForce && { pau_therm_value: value }) });
  }
  changeProgramme(holder, { [`${presetSection(mode)}.value`]: toTenths(Math.min(Math.max(degrees, -55), 100)) });
}

/** Changes what is added to the temperature of the mode in force; the sum stays between 0 and 100 degrees. */
export function setOffset(holder: ObjectHolder, degrees: number): void {
  const held = readJsonPath(['state', 'value'], holder.record.json, 'number');
  const lowest = -(held ?? 0);
  const highest = held === undefined ? 100 : 100 - held;
  const isTooMuch = degrees > highest && held === undefined;
  changeProgramme(holder, { set_relative: isTooMuch ? 0 : toTenths(Math.min(Math.max(degrees, lowest), highest)) });
}

/** Gives a programme the device that it heats with, or none. */
export function setHeater(holder: ObjectHolder, device: ObjectRecord | null): void {
  if (programmeSort(holder.record) !== 'classic') return changeProgramme(holder, { boil_device: device });
  changeClassic(
    holder,
    { boil_device: device?.json ?? null },
    { id_boil_device: device ? String(device.id) : 'delete' },
  );
}
