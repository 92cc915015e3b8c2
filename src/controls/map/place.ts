import { roundTo } from '../../ui/fields/number';
import type { Position } from '../../ui/fields/position';

const finiteOrZero = (degrees: number) => (Number.isFinite(degrees) ? degrees : 0);

/** Normalises a place: 190° east becomes 170° west, and an invalid number 0. */
export function plainPlace({ latitude, longitude }: Position): Position {
  const north = finiteOrZero(latitude);
  const east = finiteOrZero(longitude);
  const wrapped = Math.abs(east) > 180 ? ((((east + 180) % 360) + 360) % 360) - 180 : east;
  return { latitude: roundTo(Math.max(-90, Math.min(90, north)), 6), longitude: roundTo(wrapped, 6) };
}
