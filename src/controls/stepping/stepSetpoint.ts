import { nearestAllowed } from '../../core/catalog/binding/controlBinding';
import type { StepRange } from './stepping';

/** Moves a value up or down by several points on a grid: one point of 0.5 leads from 21.3 to 21.5. */
export function stepSetpoint(value: number, times: number, step: number, range: StepRange): number {
  const grid = Math.max(step, range.step);
  const at = Number((value / grid).toPrecision(12));
  return nearestAllowed(range, grid * ((times > 0 ? Math.floor(at) : Math.ceil(at)) + times));
}
