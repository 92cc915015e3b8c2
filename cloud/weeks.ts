import type { Json } from '../src/core/json/json';

/** A week from Monday on: `low` at night and in working hours, otherwise `high`. */
export function sampleWeek(low: number, high: number, slots: 24 | 48): number[] {
  return Array.from({ length: 7 * slots }, (_, cell) => {
    const hour = ((cell % slots) * 24) / slots;
    const isWorkday = cell < 5 * slots;
    return hour < 6 || hour >= 23 || (isWorkday && hour >= 9 && hour < 17) ? low : high;
  });
}

/** The value of a week's current cell. */
export function currentCell(week: Json | undefined): number {
  const cells = Array.isArray(week) ? week : [];
  const now = new Date();
  const hours = 24 * ((now.getDay() + 6) % 7) + now.getHours() + now.getMinutes() / 60;
  return Number(cells[Math.floor((hours * cells.length) / 168)] ?? 0);
}
