import { expect, test, vi } from 'vitest';
import { memoryPreferences } from '../../platform/preferences';
import { RecentSearches } from './recentSearches';

test('three recent searches are kept for each account, newest first, even after a change of address', async () => {
  const preferences = memoryPreferences();
  const key = 'v2.search.recent.https%3A%2F%2Fmy.test.ann%40home.test';
  await preferences.write(key, ['17', 'x', '0', '17', '4', '5', '6']);
  const recent = new RecentSearches(preferences, 'https://my.test', 'ann@home.test');
  vi.spyOn(preferences, 'readTexts').mockRejectedValueOnce(new Error('The store is busy'));
  await recent.load();
  await recent.add(9);
  expect(recent.ids).toEqual([9, 17, 4]);
  await recent.add(4);
  expect(await preferences.readTexts(key)).toEqual(['4', '9', '17']);
  const other = new RecentSearches(preferences, 'https://my.test', 'bob@home.test');
  await other.load();
  expect(other.ids).toEqual([]);
  await recent.rename('bob@home.test');
  await other.load();
  expect([other.ids, await preferences.readTexts(key)]).toEqual([[4, 9, 17], undefined]);
});
