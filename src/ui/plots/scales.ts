/** The range of an axis, and the distance of its grid lines. */
export interface ScaleRange {
  min: number;
  max: number;
  step: number;
}

/** Removes floating-point noise. */
const exact = (value: number) => Number(value.toPrecision(12));
const intervals = ({ min, max, step }: ScaleRange) => Math.round((max - min) / step);

/** Rounds up to the next of 1, 2, 5, 10, 20 … */
function niceStep(wanted: number): number {
  if (!(wanted > 0)) return 1;
  const power = 10 ** Math.floor(Math.log(wanted) / Math.LN10);
  const factor = [1, 2, 5].find((nice) => exact(wanted / power) <= nice) ?? 10;
  return exact(factor * power);
}

/** An axis of about four steps with some room around the values. */
export function valueScale(low: number, high: number): ScaleRange {
  const span = high > low ? high - low : Math.max(Math.abs(low) * 0.1, 1);
  const pad = 0.08 * span;
  const step = niceStep((high - low + 2 * pad) / 4);
  const min = exact(Math.floor(exact((low - pad) / step)) * step);
  const max = exact(Math.ceil(exact((high + pad) / step)) * step);
  return { min, max, step };
}

/** Gives axes that share a pane the same number of steps, so that their grids coincide. */
export function alignScales<S extends ScaleRange>(scales: readonly S[]): S[] {
  const most = Math.max(0, ...scales.map(intervals));
  return scales.map((scale) => {
    const extra = most - intervals(scale);
    const below = Math.trunc(extra / 2);
    const { min, max, step } = scale;
    return { ...scale, min: exact(min - below * step), max: exact(max + (extra - below) * step) };
  });
}

/** The labels of the grid lines, from the lowest up. With a language, large numbers are short if they differ. */
export function scaleLabels(scale: ScaleRange, language?: string): string[] {
  const { min, step } = scale;
  const decimals = [0, 1, 2].find((count) => Math.abs(step * 10 ** count - Math.round(step * 10 ** count)) < 1e-6) ?? 3;
  const values = Array.from({ length: Math.min(intervals(scale), 100) + 1 }, (_, index) => exact(min + index * step));
  const full = values.map((value) => (Math.abs(value) < 1e-9 ? 0 : value).toFixed(decimals));
  if (!language) return full;
  const format = new Intl.NumberFormat(language, { notation: 'compact' });
  const short = values.map((value, index) => (Math.abs(value) >= 1000 ? format.format(value) : full[index]!));
  return new Set(short).size < short.length ? full : short;
}

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;
const timeSteps = [
  ...[1, 2, 5, 10, 30].map((count) => count * second),
  ...[1, 2, 5, 10, 20, 30].map((count) => count * minute),
  ...[1, 2, 3, 6, 12].map((count) => count * hour),
  ...[1, 2, 4, 7, 14, 30, 60, 90].map((count) => count * day),
];

/** Returns round times, such as whole hours, between two moments of a clock, in at most `most` steps. */
export function timeTicks(from: number, to: number, most: number): { ticks: number[]; step: number } {
  const step = timeSteps.find((each) => (to - from) / each <= most) ?? timeSteps.at(-1)!;
  const ticks = [];
  for (let tick = Math.ceil(from / step) * step; tick <= to; tick += step) ticks.push(tick);
  return { ticks, step };
}

/** Makes the format for days. Keep it: making it takes longer than all other text work of a moving plot. */
export const dayFormat = (language: string) =>
  new Intl.DateTimeFormat(language, { day: 'numeric', month: 'short', timeZone: 'UTC' });

/** The time of each tick, and the day where a new one begins. */
export function tickLabels(
  { ticks, step }: ReturnType<typeof timeTicks>,
  days: Intl.DateTimeFormat,
): [day: string, time: string][] {
  return ticks.map((tick, index) => {
    const isNewDay = index === 0 || Math.floor(tick / day) !== Math.floor(ticks[index - 1]! / day);
    const clock = new Date(tick).toISOString().slice(11, step < minute ? 19 : 16);
    return [isNewDay ? days.format(tick).replaceAll('.', '') : '', clock];
  });
}

export interface TimeRange {
  from: number;
  to: number;
}

/** Fits the part that a gesture asks for into the whole period, and widens it if it is too narrow to read. */
export function fitRange({ from, to }: TimeRange, whole: TimeRange): TimeRange {
  const all = whole.to - whole.from;
  const span = Math.min(all, Math.max(to - from, all / 10_000, second));
  const middle = (from + to) / 2;
  const start = Math.min(Math.max(middle - span / 2, whole.from), whole.to - span);
  return { from: start, to: start + span };
}
