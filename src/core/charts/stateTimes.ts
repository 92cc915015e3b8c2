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
  const episodes = episodesIn(spans, from, to);
  const episodesByState: StateSpan[][] = [];
  for (const episode of episodes) {
    const ofSameState = episodesByState.find(([first]) => isSameState(first!, episode));
    if (ofSameState) ofSameState.push(episode);
    else episodesByState.push([episode]);
  }
  return episodesByState
    .map((ofState) => sumUp(ofState, ofState[0] === episodes[0]))
    .sort((one, other) => Number(other.span.isKnown) - Number(one.span.isKnown) || other.total - one.total);
}

/** The uninterrupted times in one state, cut to the time range. Spans of the same state that touch are one. */
function episodesIn(spans: readonly StateSpan[], from: number, to: number): StateSpan[] {
  const episodes: StateSpan[] = [];
  for (const span of spans) {
    const episode = { ...span, from: Math.max(span.from, from), to: Math.min(span.to, to) };
    if (episode.from >= episode.to) continue;
    const last = episodes.at(-1);
    if (last?.to === episode.from && isSameState(last, episode)) last.to = episode.to;
    else episodes.push(episode);
  }
  return episodes;
}

function sumUp(episodes: readonly StateSpan[], heldAtStart: boolean): StateTime {
  const durations = episodes.map(({ from, to }) => to - from);
  const total = durations.reduce((sum, duration) => sum + duration, 0);
  return {
    span: episodes[0]!,
    total,
    longest: Math.max(...durations),
    average: total / episodes.length,
    entries: episodes.length - Number(heldAtStart),
    lastFrom: episodes.at(-1)!.from,
  };
}
