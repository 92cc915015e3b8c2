import { expect, test } from 'vitest';
import type { StateSpan } from './series';
import { stateTimes } from './stateTimes';

const minute = 60_000;
const span = (from: number, to: number, state?: number): StateSpan => ({
  from: from * minute,
  to: to * minute,
  state,
  isFrequent: false,
  isKnown: state !== undefined,
});

test.each<[string, StateSpan[], unknown[]]>([
  [
    'a state that comes back',
    [span(0, 10, 1), span(10, 15, 0), span(15, 20, 1)],
    [
      [1, 15, 10, 7.5, 1, 15],
      [0, 5, 5, 5, 1, 10],
    ],
  ],
  ['spans that touch are one', [span(0, 10, 1), span(10, 20, 1)], [[1, 20, 20, 20, 0, 0]]],
  ['a hole between two', [span(0, 10, 1), span(12, 20, 1)], [[1, 18, 10, 9, 1, 12]]],
  [
    'time without data comes last, and spans are cut to the time range',
    [span(-9, 1, 1), span(1, 18), span(18, 30, 1)],
    [
      [1, 3, 2, 1.5, 1, 18],
      [undefined, 17, 17, 17, 1, 1],
    ],
  ],
])('%s', (_, spans, expected) => {
  const times = stateTimes(spans, 0, 20 * minute);
  const read = times.map(({ span: { state }, total, longest, average, entries, lastFrom }) => [
    state,
    ...[total, longest, average].map((time) => time / minute),
    entries,
    lastFrom / minute,
  ]);
  expect(read).toEqual(expected);
});
