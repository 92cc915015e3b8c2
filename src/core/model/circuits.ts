import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { translate } from '../texts/translate';
import { controllerGenerationOf, hasAutomaticModes, isFirmwareAtLeast } from './controller';
import { programmeSort } from './heatingProgramme';
import { kindCodeOf } from './kinds';
import { settingOf } from './programmeSettings';
import type { ObjectRecord } from './records/objectRecord';

const circuitKinds: Readonly<Record<number, 'boiler' | 'mixing' | 'direct' | 'hotWater'>> = {
  32777: 'boiler',
  32778: 'mixing',
  32779: 'mixing',
  32780: 'direct',
  32781: 'hotWater',
};

/** What a circuit heats by, or what for; undefined for that of an air conditioner. */
export const circuitKind = (circuit: ObjectRecord) => circuitKinds[kindCodeOf(circuit) ?? 0];

/** Whether a circuit can be off as long as hot water is heated. */
export const canPauseForHotWater = (circuit: ObjectRecord): boolean =>
  circuit.json.cloud_type === 32778 || circuitKind(circuit) === 'direct';

/** Whether a controller has the settings that came with the automatic change of modes. */
export function hasModeRules(programme: ObjectRecord): boolean {
  return hasAutomaticModes(programme) || controllerGenerationOf(programme) === 'Nova';
}

/** When the pump of a circuit stops, by number, each with the key of its name. */
export const pumpModes = ['Pump runs always', 'Выбег по устройству нагрева', 'Выбег по запросу тепла'] as const;

/** Circuits on newer firmware say by a mode when the pump stops; all else by a flag. */
export function hasPumpModes(programme: ObjectRecord): boolean {
  return programmeSort(programme) === 'circuit' && isFirmwareAtLeast(programme, '2.0.0');
}

/** In place of a time, for a pump that never stops. */
export const alwaysOn = 65535;

/** For how many seconds the pump of a programme without such modes runs on. */
export function pumpTime(programme: ObjectRecord): number {
  if (programmeSort(programme) === 'classic')
    return readJsonPath(['config', 'pau_therm_del_pump'], programme.json, 'integer') ?? alwaysOn;
  return settingOf(programme, 'flags.pump_active_always') ? alwaysOn : settingOf(programme, 'pump_runout_seconds');
}

/** How long a programme's pump runs on. */
export function pumpOverrunText(programme: ObjectRecord): string {
  const hasModes = hasPumpModes(programme);
  const mode = settingOf(programme, 'pump_mode');
  const seconds = hasModes ? settingOf(programme, 'pump_runout_seconds') : pumpTime(programme);
  if (hasModes ? mode === 0 : seconds === alwaysOn) return translate(pumpModes[0]);
  if (!hasModes) return `${seconds} ${translate('sec')}`;
  const time = `${Math.floor(seconds / 60)} ${translate('min')} ${seconds % 60} ${translate('sec')}`;
  return `${translate(pumpModes[mode === 1 ? 1 : 2])} ${time}`;
}

/** The programmes below another one, once a circuit is gone. */
export function withoutCircuit(children: readonly Json[], id: number): Json[] {
  return children.filter((child) => !isJsonMap(child) || readJsonPath(['id'], child, 'integer') !== id);
}
