import { roundTo } from '../../ui/fields/number';
import type { Position } from '../../ui/fields/position';

/** A place in the numbers that are kept: 190° east is 170° west, and what isn't a number counts as 0. */
export function plainPlace({ latitude, longitude }: Position): Position {
  const [north, east] = [latitude, longitude].map((degrees) => (Number.isFinite(degrees) ? degrees : 0)) as [
    number,
    number,
  ];
  const turned = Math.abs(east) > 180 ? ((((east + 180) % 360) + 360) % 360) - 180 : east;
  return { latitude: roundTo(Math.max(-90, Math.min(90, north)), 6), longitude: roundTo(turned, 6) };
}
