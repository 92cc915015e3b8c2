import { expect, test } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { ListFilters, withStoredChoices } from './listFilters';

const filter = (name: string, isEnabled: boolean, cases: Record<string, number | null>) => ({
  type: 'cases',
  name,
  cases: Object.entries(cases).map(([caseName, value]) => ({ name: caseName, value })),
  isEnabled,
});

test('stored choices return to the filters that still exist', async () => {
  const preferences = memoryPreferences();
  const listFilters = new ListFilters(preferences);
  await listFilters.write('Programms', [filter('State', true, { Alarm: null, Gone: 1 }), filter('Gone', true, {})]);
  expect(await preferences.readText('qelvo_filter_Programms')).toContain(
    '{"type":"cases","name":"State","cases":[{"case_name":"Alarm","case_value":null}',
  );
  const own = [filter('New', true, { Any: 1 }), filter('State', false, { Alarm: 1, Norm: 1 })];
  expect(withStoredChoices(own, await listFilters.read('Programms'))).toEqual([
    filter('New', true, { Any: 1 }),
    filter('State', true, { Alarm: null, Norm: 1 }),
  ]);
});

test.each(['', '{"a":1}', '[1]', '[{"na'])('the damaged text %o counts as nothing stored', async (text) => {
  const preferences = memoryPreferences();
  await preferences.write('qelvo_filter_Devices', text);
  expect(await new ListFilters(preferences).read('Devices')).toEqual([]);
});
