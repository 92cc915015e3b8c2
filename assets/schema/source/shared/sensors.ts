import type { FamilySource, Source, Text, TypeSource } from '../source';
import { stateCodes } from '../states';
import { stateGraph, valueGraph } from './charts';
import { alarmLimits, type Limits, nameControl } from './sections';
import { deviceService } from './service';
import { stateTiles, valueTiles } from './tiles';

interface Sensor extends Omit<FamilySource, 'config' | 'types'> {
  types: readonly TypeSource[];
  config?: FamilySource['config'];
}

/** A family of sensors that only report states. Tiles highlight the states in `active`. */
export const stateSensor = (
  { config, ...family }: Sensor,
  active: readonly number[] = [stateCodes.alarm],
): FamilySource => ({
  presets: stateTiles,
  ...family,
  config: {
    widget: { kind: 'discrete', active },
    nameControl,
    graph: stateGraph,
    service: deviceService,
    ...config,
  },
});

interface Measurement {
  caption: Text;
  unit: Source;
  precision?: number;
  /** The range in which the user can set the alarm limits. */
  limits: Limits;
  ring?: boolean;
}

/** A family of sensors that measure a value and raise an alarm outside its limits. */
export const valueSensor = (
  { config, ...family }: Sensor,
  { caption, unit, precision = 0, limits, ring }: Measurement,
): FamilySource => ({
  presets: valueTiles,
  ...family,
  config: {
    value: { unit, precision },
    statusesWithValue: [stateCodes.norm, stateCodes.alarm],
    widget: { kind: 'analog', unit, ring, active: [stateCodes.alarm] },
    nameControl,
    graph: valueGraph(caption, unit, precision),
    settings: [alarmLimits(unit, limits)],
    service: deviceService,
    ...config,
  },
});
