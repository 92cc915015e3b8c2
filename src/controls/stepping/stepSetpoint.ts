import { normalized } from '../../core/catalog/binding/controlBinding';
import type { StepRange } from './stepping';

/** Goes so many points up, or down for a negative number, on the grid of a step: from 21.3 by 0.5 to 21.5. */
export function stepSetpoint(value: number, times: number, step: number, range: StepRange): number {
  const grid = Math.max(step, range.step);
  const at = Number((value / grid).toPrecision(12));
  return normalized(range, grid * ((times > 0 ? Math.floor(at) : Math.ceil(at)) + times));
}
