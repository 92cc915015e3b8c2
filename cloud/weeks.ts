import type { Json } from '../src/core/json/json';
import { dayOf, hourOf } from './curves';

/** A week from Monday on: `low` at night and in working hours, otherwise `high`. */
export function sampleWeek(low: number, high: number, slots: 24 | 48): number[] {
  return Array.from({ length: 7 * slots }, (_, cell) => {
    const hour = ((cell % slots) * 24) / slots;
    const isWorkday = cell < 5 * slots;
    return hour < 6 || hour >= 23 || (isWorkday && hour >= 9 && hour < 17) ? low : high;
  });
}

/** The value of a week's current cell, by the controller's clock. */
export function currentCell(week: Json | undefined): number {
  const cells = Array.isArray(week) ? week : [];
  const now = Date.now();
  // The first day was a Thursday.
  const hours = 24 * ((dayOf(now) + 3) % 7) + hourOf(now);
  return Number(cells[Math.floor((hours * cells.length) / 168)] ?? 0);
}
