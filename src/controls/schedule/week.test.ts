import { expect, test } from 'vitest';
import type { Json } from '../../core/json/json';
import { cellsBetween, paintWeek, readWeek } from './week';

test.each<[Json, number[]]>([
  ['1,2', [1, 2, 0, 0]],
  ['a, 3.7,-2.9, NaN', [0, 3, -2, 0]],
  [
    [1.9, null, '2'],
    [1, 0, 2, 0],
  ],
  [{}, [0, 0, 0, 0]],
])('reads %j as %j', (stored, expected) => {
  expect(readWeek(stored, 4)).toEqual(expected);
});

test('a painted week keeps the format in which it was stored', () => {
  expect(paintWeek('1,2', 6, [5, 5, 99, -1], 3)).toBe('1,2,0,0,0,3');
  expect(paintWeek(null, 3, [1], 2)).toEqual([0, 2, 0]);
  expect(paintWeek([1, 1, 1, 1], 2, [0], 0)).toEqual([0, 1]);
});

test('a stroke covers the rectangle between its ends, whichever way it went', () => {
  const [monday2, wednesday5] = [2, 2 * 24 + 5];
  const cells = [2, 3, 4, 5, 26, 27, 28, 29, 50, 51, 52, 53];
  expect(cellsBetween(monday2, wednesday5, 24)).toEqual(cells);
  expect(cellsBetween(wednesday5, monday2, 24)).toEqual(cells);
});
