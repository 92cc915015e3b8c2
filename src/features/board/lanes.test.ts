import { expect, test } from 'vitest';
import { tileSpan } from '../../core/board/layout';
import { toLanes } from './lanes';

test('tiles of equal height fill lanes, including lanes that were started earlier', () => {
  expect(toLanes([1, 6, 1, 7, 1], tileSpan, 2)).toEqual([[1, 1], [6], [7], [1]]);
});
