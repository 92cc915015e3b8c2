import type { WallTime } from '../../core/texts/displayTime';

/** In milliseconds. */
export const dayLength = 86_400_000;

/** The parts that wheels can change, from the largest to the smallest. */
const parts = ['year', 'month', 'day', 'hour', 'minute'] as const;
export type Part = (typeof parts)[number];

export interface Span {
  earliest: WallTime;
  latest: WallTime;
}

/** The range of a controller's clock, which counts the seconds since 1970 in 32 bits. */
export const clockSpan: Span = {
  earliest: { year: 1970, month: 1, day: 1, hour: 0, minute: 1, second: 0 },
  latest: { year: 2106, month: 2, day: 7, hour: 6, minute: 28, second: 0 },
};

/** The range of all other times, which starts one minute earlier. */
export const fullSpan: Span = { ...clockSpan, earliest: { ...clockSpan.earliest, minute: 0 } };

const lowestValues: Record<Part, number> = { year: 1, month: 1, day: 1, hour: 0, minute: 0 };

function highestValue(part: Part, { year, month }: WallTime): number {
  if (part === 'day') return new Date(Date.UTC(year, month, 0)).getUTCDate();
  return { year: 9999, month: 12, hour: 23, minute: 59 }[part];
}

/** The values that a part can have while the larger parts keep theirs. */
export function valuesOf(part: Part, time: WallTime, { earliest, latest }: Span): number[] {
  const largerParts = parts.slice(0, parts.indexOf(part));
  const isInSamePeriod = (end: WallTime) => largerParts.every((other) => time[other] === end[other]);
  const lowest = isInSamePeriod(earliest) ? earliest[part] : lowestValues[part];
  const highest = isInSamePeriod(latest) ? Math.min(latest[part], highestValue(part, time)) : highestValue(part, time);
  return Array.from({ length: highest - lowest + 1 }, (_, at) => lowest + at);
}

/** Changes a part and clears the seconds. Other parts keep their values as far as the calendar and span allow. */
export function turnPart(time: WallTime, part: Part, value: number, span: Span): WallTime {
  let turnedTime = { ...time, [part]: value, second: 0 };
  for (const other of parts) {
    const values = valuesOf(other, turnedTime, span);
    turnedTime = { ...turnedTime, [other]: Math.min(Math.max(turnedTime[other], values[0]!), values.at(-1)!) };
  }
  return turnedTime;
}

/** Returns the nearest time within the span, without seconds. */
export function clampTime(time: WallTime, { earliest, latest }: Span): WallTime {
  const timestamp = ({ year, month, day, hour, minute }: WallTime) => Date.UTC(year, month - 1, day, hour, minute);
  if (timestamp(time) < timestamp(earliest)) return earliest;
  return timestamp(time) > timestamp(latest) ? latest : { ...time, second: 0 };
}
