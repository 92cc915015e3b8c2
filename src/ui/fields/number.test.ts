import { expect, test } from 'vitest';
import { setTexts } from '../../core/texts/translate';
import { limitDecimals, readNumber, roundTo, scaleMarks, stepDecimals, writeNumber } from './number';

test.each(['ru', 'en'] as const)('reads typed numbers in the language "%s"', (language) => {
  setTexts(language, {});
  const typed = ['21,5', '21.5', '.5', ' -40 ', '−3', '7.', '1e3', '1,000.5', '-', '', 'Infinity', '0x10'];
  expect(typed.map(readNumber)).toEqual([21.5, 21.5, 0.5, -40, -3, 7, ...Array(6).fill(undefined)]);
});

test('rounds as on paper, halves away from zero', () => {
  const written = [
    [1.005, 2],
    [2.25, 1],
    [-7.5, 0],
    [-0.04, 1],
    [20, 1],
  ] as const;
  expect(written.map(([value, decimals]) => writeNumber(value, decimals))).toEqual([
    '1.01',
    '2.3',
    '-8',
    '0.0',
    '20.0',
  ]);
  expect([roundTo(20.1 + 2.1, 1, Math.ceil), roundTo(50 - 2.1, 1, Math.floor)]).toEqual([22.2, 47.9]);
});

test('the step determines the decimals, by different rules on the pages of limits', () => {
  const steps = [1, 0.5, 0.1, 0.25, 0.01, 0.001, 0.0001];
  expect(steps.map(stepDecimals)).toEqual([0, 1, 1, 1, 2, 3, 4]);
  expect(steps.map((step) => limitDecimals(step, false))).toEqual([0, 1, 1, 0, 2, 0, 0]);
  expect(steps.map((step) => limitDecimals(step, true))).toEqual([0, 0, 1, 0, 2, 0, 0]);
});

test.each([
  [0, 100, [0, 25, 50, 75, 100]],
  [5, 30, [5, 15, 25, 30]],
  [-40, 100, [-40, 0, 50, 100]],
  [-900, 900, [-900, -500, 0, 500, 900]],
  [-200, 1200, [-200, 500, 1200]],
  [-47, 125, [-47, 0, 50, 125]],
  [0, 1, [0, 0.25, 0.5, 0.75, 1]],
])('marks a scale from %s to %s at round distances', (min, max, marks) => {
  expect(scaleMarks(min, max)).toEqual(marks);
});
