import { expect, test } from 'vitest';
import { alignScales, dayFormat, fitRange, scaleLabels, tickLabels, timeTicks, valueScale } from './scales';

test.each([
  [18.3, 23.9, { min: 16, max: 26, step: 2 }],
  [20, 20, { min: 19.8, max: 20.2, step: 0.1 }],
  [0, 0, { min: -0.1, max: 0.1, step: 0.05 }],
  [-1500, 1200, { min: -2000, max: 2000, step: 1000 }],
])('makes an axis for values from %d to %d', (low, high, scale) => {
  expect(valueScale(low, high)).toEqual(scale);
});

test('aligns the grids of one pane', () => {
  const scales = [
    { min: 0, max: 4, step: 1 },
    { min: 10, max: 45, step: 5 },
  ];
  expect(alignScales(scales)).toEqual([
    { min: -1, max: 6, step: 1 },
    { min: 10, max: 45, step: 5 },
  ]);
});

test.each([
  [{ min: 0, max: 100, step: 50 }, '0 50 100'],
  [{ min: -0.1, max: 0.2, step: 0.1 }, '-0.1 0.0 0.1 0.2'],
  [{ min: 0, max: 0.25, step: 0.125 }, '0.000 0.125 0.250'],
  [{ min: 500, max: 1500, step: 500 }, '500 1K 1.5K'],
  [{ min: 12_340, max: 12_352, step: 4 }, '12340 12344 12348 12352'],
])('labels the steps of %o', (scale, labels) => {
  expect(scaleLabels(scale, 'en-US').join(' ')).toBe(labels);
});

test('without a language, large numbers are written in full', () => {
  expect(scaleLabels({ min: 500, max: 1500, step: 500 })).toEqual(['500', '1000', '1500']);
});

test('places the times on whole hours and days', () => {
  const hour = 3_600_000;
  const from = Date.UTC(2026, 0, 9, 17, 20);
  const labels = (span: number) =>
    tickLabels(timeTicks(from, from + span, 5), dayFormat('ru-RU')).map((label) => label.join(' ').trim());
  expect(labels(24 * hour)).toEqual(['9 янв 18:00', '10 янв 00:00', '06:00', '12:00']);
  expect(labels(hour)).toEqual(['9 янв 17:20', '17:40', '18:00', '18:20']);
  expect(labels(30_000)).toEqual(['9 янв 17:20:00', '17:20:10', '17:20:20', '17:20:30']);
  expect(labels(365 * 24 * hour).length).toBeGreaterThan(2);
});

test('keeps the zoomed part within the whole period', () => {
  const whole = { from: 0, to: 100_000 };
  expect(fitRange({ from: -500, to: 49_500 }, whole)).toEqual({ from: 0, to: 50_000 });
  expect(fitRange({ from: 90_000, to: 140_000 }, whole)).toEqual({ from: 50_000, to: 100_000 });
  expect(fitRange({ from: 50_000, to: 50_000 }, whole)).toEqual({ from: 49_500, to: 50_500 });
  expect(fitRange({ from: -1e9, to: 1e9 }, whole)).toEqual(whole);
});
