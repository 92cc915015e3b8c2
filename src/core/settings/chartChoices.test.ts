import { expect, test } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { ChartChoices } from './chartChoices';

test('hidden lines are kept for each object', async () => {
  const preferences = memoryPreferences();
  const chartChoices = new ChartChoices(preferences);
  await chartChoices.hideLines(42, new Set([5, 2, 11]));
  expect(await preferences.readTexts('qelvo_chart_hidden_lines_42')).toEqual(['2', '5', '11']);
  expect(await chartChoices.hiddenLines(42)).toEqual(new Set([2, 5, 11]));
  expect(await chartChoices.hiddenLines(43)).toBeUndefined();
  await preferences.write('qelvo_chart_hidden_lines_42', ['2', 'x', '']);
  expect(await chartChoices.hiddenLines(42)).toEqual(new Set([2]));
});

test('the board of an old version is of the first who asks, under each of his addresses', async () => {
  const preferences = memoryPreferences();
  await preferences.write('graphs.combined', '{}');
  const chartChoices = new ChartChoices(preferences);
  expect(await chartChoices.combinedBoard('Ann@home.test')).toBe('{}');
  await chartChoices.renameOwner('bea@home.test', 'b@home.test');
  await chartChoices.renameOwner('ann@home.test', 'a@home.test');
  const found = ['a', 'b', 'ann'].map((name) => chartChoices.combinedBoard(`${name}@home.test`));
  expect(await Promise.all(found)).toEqual(['{}', undefined, undefined]);
});
