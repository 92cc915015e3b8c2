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

/** The weekday of a numbered day, 0 for Monday. The first day was a Thursday. */
const weekdayOf = (day: number) => (day + 3) % 7;

/** The value of a week's current cell, by the controller's clock. */
export function currentCell(week: Json | undefined): number {
  const cells = Array.isArray(week) ? week : [];
  const now = Date.now();
  const hours = 24 * weekdayOf(dayOf(now)) + hourOf(now);
  return Number(cells[Math.floor((hours * cells.length) / 168)] ?? 0);
}

/**
 * When a time of day comes next, in seconds by the controller's clock.
 * @param weekday 1 for Monday; any day without it
 */
export function nextTime(secondOfDay: number, weekday?: number): number {
  const now = Date.now();
  const firstDay = dayOf(now) + (secondOfDay > 3600 * hourOf(now) ? 0 : 1);
  const daysToWait = weekday === undefined ? 0 : (weekday + 6 - weekdayOf(firstDay)) % 7;
  return (firstDay + daysToWait) * 86_400 + secondOfDay;
}
