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
