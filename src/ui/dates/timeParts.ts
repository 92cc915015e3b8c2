import type { WallTime } from '../../core/texts/displayTime';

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

const first: Record<Part, number> = { year: 1, month: 1, day: 1, hour: 0, minute: 0 };

function last(part: Part, { year, month }: WallTime): number {
  if (part === 'day') return new Date(Date.UTC(year, month, 0)).getUTCDate();
  return { year: 9999, month: 12, hour: 23, minute: 59 }[part];
}

/** The range of all other times, which starts one minute earlier. */
export const anyTime: Span = { ...clockSpan, earliest: { ...clockSpan.earliest, minute: 0 } };

/** The values that a part can have while the larger parts keep theirs. */
export function choices(part: Part, time: WallTime, { earliest, latest }: Span): number[] {
  const greater = parts.slice(0, parts.indexOf(part));
  const isAt = (end: WallTime) => greater.every((other) => time[other] === end[other]);
  const from = isAt(earliest) ? earliest[part] : first[part];
  const to = isAt(latest) ? Math.min(latest[part], last(part, time)) : last(part, time);
  return Array.from({ length: to - from + 1 }, (_, at) => from + at);
}

/** Changes a part and clears the seconds. Other parts keep their values as far as the calendar and span allow. */
export function turnPart(time: WallTime, part: Part, value: number, span: Span): WallTime {
  let turned = { ...time, [part]: value, second: 0 };
  for (const other of parts) {
    const values = choices(other, turned, span);
    turned = { ...turned, [other]: Math.min(Math.max(turned[other], values[0]!), values.at(-1)!) };
  }
  return turned;
}

/** Returns the nearest time within the span, without seconds. */
export function fit(time: WallTime, { earliest, latest }: Span): WallTime {
  const order = ({ year, month, day, hour, minute }: WallTime) => Date.UTC(year, month - 1, day, hour, minute);
  if (order(time) < order(earliest)) return earliest;
  return order(time) > order(latest) ? latest : { ...time, second: 0 };
}
