/** The range of an axis, and the distance of its grid lines. */
export interface ScaleRange {
  min: number;
  max: number;
  step: number;
}

/** Removes floating-point noise. */
const exact = (value: number) => Number(value.toPrecision(12));
const stepCount = ({ min, max, step }: ScaleRange) => Math.round((max - min) / step);

/** Rounds up to the next of 1, 2, 5, 10, 20 … */
function niceStep(minStep: number): number {
  if (!(minStep > 0)) return 1;
  const power = 10 ** Math.floor(Math.log(minStep) / Math.LN10);
  const factor = [1, 2, 5].find((nice) => exact(minStep / power) <= nice) ?? 10;
  return exact(factor * power);
}

/** An axis of about four steps with some room around the values. */
export function valueScale(low: number, high: number): ScaleRange {
  const span = high > low ? high - low : Math.max(Math.abs(low) * 0.1, 1);
  const margin = 0.08 * span;
  const step = niceStep((high - low + 2 * margin) / 4);
  const min = exact(Math.floor(exact((low - margin) / step)) * step);
  const max = exact(Math.ceil(exact((high + margin) / step)) * step);
  return { min, max, step };
}

/** Gives axes that share a pane the same number of steps, so that their grids coincide. */
export function alignScales<S extends ScaleRange>(scales: readonly S[]): S[] {
  const maxSteps = Math.max(0, ...scales.map(stepCount));
  return scales.map((scale) => {
    const missingSteps = maxSteps - stepCount(scale);
    const stepsBelow = Math.trunc(missingSteps / 2);
    const { min, max, step } = scale;
    return { ...scale, min: exact(min - stepsBelow * step), max: exact(max + (missingSteps - stepsBelow) * step) };
  });
}

/** The labels of the grid lines, from the lowest up. With a language, large numbers are short if they differ. */
export function scaleLabels(scale: ScaleRange, language?: string): string[] {
  const { min, step } = scale;
  const decimals = [0, 1, 2].find((count) => Math.abs(step * 10 ** count - Math.round(step * 10 ** count)) < 1e-6) ?? 3;
  const values = Array.from({ length: Math.min(stepCount(scale), 100) + 1 }, (_, index) => exact(min + index * step));
  const fullLabels = values.map((value) => (Math.abs(value) < 1e-9 ? 0 : value).toFixed(decimals));
  if (!language) return fullLabels;
  const format = new Intl.NumberFormat(language, { notation: 'compact' });
  const shortLabels = values.map((value, index) =>
    Math.abs(value) >= 1000 ? format.format(value) : fullLabels[index]!,
  );
  return new Set(shortLabels).size < shortLabels.length ? fullLabels : shortLabels;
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

/** Returns round times, such as whole hours, between two moments of a clock, in at most `maxSteps` steps. */
export function timeTicks(from: number, to: number, maxSteps: number): { ticks: number[]; step: number } {
  const step = timeSteps.find((timeStep) => (to - from) / timeStep <= maxSteps) ?? timeSteps.at(-1)!;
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
  const wholeSpan = whole.to - whole.from;
  const span = Math.min(wholeSpan, Math.max(to - from, wholeSpan / 10_000, second));
  const middle = (from + to) / 2;
  const start = Math.min(Math.max(middle - span / 2, whole.from), whole.to - span);
  return { from: start, to: start + span };
}
