import { isSameState, type StateSpan } from './series';

/** How long and how often one state held within a time range; durations are in milliseconds. */
export interface StateTime {
  /** One of the state's spans, from which its name and colour follow. */
  span: StateSpan;
  total: number;
  longest: number;
  average: number;
  /** How often the state began, not counting the one that held at the start. */
  entries: number;
  lastFrom: number;
}

/** Sums up the states of a lane: the longest first, the time without data last. */
export function stateTimes(spans: readonly StateSpan[], from: number, to: number): StateTime[] {
  const times: (StateTime & { episodes: number })[] = [];
  let previous: { span: StateSpan; to: number } | undefined;
  let heldTime = 0;
  for (const span of spans) {
    const start = Math.max(span.from, from);
    const end = Math.min(span.to, to);
    if (start >= end) continue;
    let time = times.find((other) => isSameState(other.span, span));
    if (!time)
      times.push((time = { span, total: 0, longest: 0, average: 0, entries: 0, lastFrom: start, episodes: 0 }));
    if (!previous || !isSameState(previous.span, span) || previous.to !== start) {
      time.episodes++;
      if (previous) time.entries++;
      time.lastFrom = start;
      heldTime = 0;
    }
    heldTime += end - start;
    time.total += end - start;
    time.longest = Math.max(time.longest, heldTime);
    time.average = time.total / time.episodes;
    previous = { span, to: end };
  }
  return times.sort((one, other) => Number(other.span.isKnown) - Number(one.span.isKnown) || other.total - one.total);
}
