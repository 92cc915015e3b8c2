import { readJsonPath } from '../../json/read';
import { kindCodeOf } from './kinds';
import type { ObjectRecord } from './records/objectRecord';

export interface MeterPhase {
  letter: 'A' | 'B' | 'C';
  /** The phase's key in the meter's JSON. */
  key: 'phase_a' | 'phase_b' | 'phase_c';
  colour: string;
}

const phases: readonly MeterPhase[] = [
  { letter: 'A', key: 'phase_a', colour: '#fbc02d' },
  { letter: 'B', key: 'phase_b', colour: '#388e3c' },
  { letter: 'C', key: 'phase_c', colour: '#d32f2f' },
];
const singlePhaseMeter = 6;

/** The phases that an old-cabinet electricity meter measures. */
export function meterPhases(meter: ObjectRecord): readonly MeterPhase[] {
  return kindCodeOf(meter) === singlePhaseMeter ? phases.slice(0, 1) : phases;
}

/** The current reading of a phase: current in A, voltage in V, power in kW. */
export function phaseReading(
  { json }: ObjectRecord,
  { key }: MeterPhase,
  quantity: 'current' | 'voltage' | 'power',
): number | undefined {
  return readJsonPath(['state', key, `${quantity}_value`], json, 'number');
}

/** In kW. */
export const totalPower = ({ json }: ObjectRecord) => readJsonPath(['state', 'total_power_value'], json, 'number');
