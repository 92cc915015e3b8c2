import type { Json } from '../json/json';
import type { ToggleControl } from './controls';

const offStatuses: Readonly<Record<number, number>> = { 5: 6, 11: 12, 32: 33, 53: 51 };

/** Whether a value at the switch's path means "on". */
export function meansOn({ onStatuses }: ToggleControl, value: Json | undefined): boolean {
  if (onStatuses.length) return typeof value === 'number' && onStatuses.includes(value);
  return typeof value === 'object' ? value !== null : Boolean(value);
}

/** The optimistic value at the switch's path after the user has switched it. */
export function switchedValue(toggle: ToggleControl, turnsOn: boolean, value: Json | undefined): Json | undefined {
  const on = toggle.onStatuses[0];
  if (on === undefined) return turnsOn;
  if (meansOn(toggle, value) === turnsOn) return value;
  return turnsOn ? on : (offStatuses[on] ?? value);
}
