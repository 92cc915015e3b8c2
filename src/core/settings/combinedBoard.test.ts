import { expect, test } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { CombinedBoard } from './combinedBoard';

test('the board of an old version belongs to the first user who looks for it, even after a change of address', async () => {
  const preferences = memoryPreferences();
  await preferences.write('graphs.combined', '{}');
  const board = new CombinedBoard(preferences);
  expect(await board.read('Ann@home.test')).toBe('{}');
  await board.rename('bea@home.test', 'b@home.test');
  await board.rename('ann@home.test', 'a@home.test');
  const found = ['a', 'b', 'ann'].map((name) => board.read(`${name}@home.test`));
  expect(await Promise.all(found)).toEqual(['{}', undefined, undefined]);
});
