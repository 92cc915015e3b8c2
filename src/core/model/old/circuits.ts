import { isJsonMap, type Json } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { translate } from '../../texts/translate';
import { controllerGenerationOf, hasAutomaticModes, isFirmwareAtLeast } from './controller';
import { programmeVariant } from './heatingProgramme';
import { kindCodeOf, lowTemperatureCircuit } from './kinds';
import { settingOf } from './programmeSettings';
import type { ObjectRecord } from './records/objectRecord';

const circuitKinds: Readonly<Record<number, 'boiler' | 'mixing' | 'direct' | 'hotWater'>> = {
  32777: 'boiler',
  [lowTemperatureCircuit]: 'mixing',
  32779: 'mixing',
  32780: 'direct',
  32781: 'hotWater',
};

/** The kind of a heating circuit. Undefined for an air conditioner's circuit. */
export const circuitKind = (circuit: ObjectRecord) => circuitKinds[kindCodeOf(circuit) ?? 0];

/** Whether a circuit can pause while hot water is being heated. */
export const canPauseForHotWater = (circuit: ObjectRecord): boolean =>
  circuit.json.cloud_type === lowTemperatureCircuit || circuitKind(circuit) === 'direct';

/** Whether the programme's controller has the settings that were introduced with automatic mode changes. */
export function hasModeRules(programme: ObjectRecord): boolean {
  return hasAutomaticModes(programme) || controllerGenerationOf(programme) === 'Nova';
}

/** Text keys for when the pump of a circuit stops, by code. */
export const pumpModes = ['Pump runs always', 'Выбег по устройству нагрева', 'Выбег по запросу тепла'] as const;

/** Whether a mode decides when the pump stops. Older programmes have a flag for it. */
export function hasPumpModes(programme: ObjectRecord): boolean {
  return programmeVariant(programme) === 'circuit' && isFirmwareAtLeast(programme, '2.0.0');
}

/** The overrun time of a pump that never stops. */
export const alwaysOn = 65535;

/** The pump's overrun in seconds, for programmes without pump modes. */
export function pumpTime(programme: ObjectRecord): number {
  if (programmeVariant(programme) === 'classic')
    return readJsonPath(['config', 'pau_therm_del_pump'], programme.json, 'integer') ?? alwaysOn;
  return settingOf(programme, 'flags.pump_active_always') ? alwaysOn : settingOf(programme, 'pump_runout_seconds');
}

export function pumpOverrunText(programme: ObjectRecord): string {
  if (!hasPumpModes(programme)) {
    const seconds = pumpTime(programme);
    return seconds === alwaysOn ? translate(pumpModes[0]) : `${seconds} ${translate('sec')}`;
  }
  const mode = settingOf(programme, 'pump_mode');
  if (mode === 0) return translate(pumpModes[0]);
  const seconds = settingOf(programme, 'pump_runout_seconds');
  const time = `${Math.floor(seconds / 60)} ${translate('min')} ${seconds % 60} ${translate('sec')}`;
  return `${translate(pumpModes[mode === 1 ? 1 : 2])} ${time}`;
}

/** A programme's children without the circuit that has been removed. */
export function withoutCircuit(children: readonly Json[], id: number): Json[] {
  return children.filter((child) => !isJsonMap(child) || readJsonPath(['id'], child, 'integer') !== id);
}
