import { expect, test } from 'vitest';
import { tileSpan } from '../../core/board/layout';
import { toLanes } from './lanes';

test('tiles of one height fill lanes, also those begun before others', () => {
  expect(toLanes([1, 6, 1, 7, 1], tileSpan, 2)).toEqual([[1, 1], [6], [7], [1]]);
});
