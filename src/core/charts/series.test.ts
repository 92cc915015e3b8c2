import { expect, test } from 'vitest';
import { type ChartPoint, pointAt, spanAt, thinPoints } from './series';

const line = (...values: (number | undefined)[]): ChartPoint[] => values.map((value, time) => ({ time, value }));

test('finds the point and the span that hold at a moment', () => {
  const points = line(undefined, 5, 7, undefined);
  expect([undefined, -1, 1.5, 99].map((moment) => pointAt(points, moment)?.time)).toEqual([2, undefined, 1, 3]);
  expect(pointAt(line(undefined, undefined))?.time).toBe(1);
  const span = { isFrequent: false, isKnown: true };
  const spans = [
    { from: 0, to: 10, ...span },
    { from: 20, to: 30, ...span },
  ];
  expect([undefined, 0, 9, 10, 25, 30].map((moment) => spanAt(spans, moment)?.from)).toEqual([
    20,
    0,
    0,
    undefined,
    20,
    undefined,
  ]);
});

test('thins a long line to what a screen can show', () => {
  const rising = line(...Array.from({ length: 10_000 }, (_, index) => index));
  const thin = thinPoints(rising, 100);
  expect(thin.length).toBeLessThanOrEqual(201);
  expect([thin[0]!.time, thin[1]!.time, thin.at(-1)!.time]).toEqual([0, 99, 9999]);
  expect(thinPoints(rising.slice(0, 1000), 500)).toHaveLength(1000);

  // A spike, a gap and the range between lowest and highest survive.
  const bumpy = rising.map((point) => ({ ...point, value: 0, min: -1, max: 1 }) as ChartPoint);
  bumpy[5030] = { time: 5030, value: 9, min: 8, max: 10 };
  bumpy[5040] = { time: 5040 };
  const kept = thinPoints(bumpy, 100).filter(({ time }) => time >= 5000 && time < 5099);
  expect(kept.map(({ value }) => value)).toEqual([0, 9, undefined]);
  expect(kept[0]).toMatchObject({ min: -1, max: 10 });

  // Inside the window the columns are finer than outside.
  const zoomed = thinPoints(rising, 100, 5000, 5100);
  expect(zoomed.filter(({ time }) => time >= 5000 && time <= 5100)).toHaveLength(101);
  expect(zoomed.length).toBeLessThan(310);
});
