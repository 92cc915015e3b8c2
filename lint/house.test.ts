import { expect, test } from 'vitest';
import { place, whyForbidden } from './house.js';

test.each([
  ['core/json/read.ts', 'core/lists/feeds.ts', 'core/json stands below core/lists'],
  ['core/objects/outputs.ts', 'core/model/controller.ts', 'allowed'],
  ['core/energy/meter.ts', 'core/json/read.ts', 'name core/energy in the floors of lint/house.js'],
  ['core/catalog/menu.ts', 'core/settings/appSettings.ts', 'the catalog knows only '],
  ['core/app.ts', 'ui/theme/theme.ts', 'core stands below ui'],
  ['ui/rows/Row.tsx', 'core/objects/cloudObject.ts', 'ui knows only '],
  ['ui/rows/Row.tsx', 'core/bound.ts', 'allowed'],
  ['controls/SettingRow.tsx', 'features/more/SettingsPage.tsx', 'controls stands below screens'],
  ['features/more/SettingsPage.tsx', 'features/board/DashboardPage.tsx', 'features/more opens features/board '],
  ['features/more/SettingsPage.tsx', 'features/more/old/profile.ts', 'folders "old" go with the old cabinet'],
  ['old/home/OldMainPage.tsx', 'controls/old/AccessRow.tsx', 'allowed'],
  ['app/routes.tsx', 'old/home/OldMainPage.tsx', 'allowed'],
])('%s takes from %s: %s', (from, to, why) => {
  const answer = whyForbidden(place(`/app/src/${from}`), place(`/app/src/${to}`));
  expect(answer ?? 'allowed').toContain(why);
});

test('a screen opens one of another folder lazily, a control only by the files that are there for it', () => {
  const lazy = (from: string, to: string) =>
    whyForbidden(place(`/app/src/${from}`), place(`/app/src/${to}`), { isLazy: true });
  expect(lazy('features/more/SettingsPage.tsx', 'features/board/DashboardPage.tsx')).toBeUndefined();
  expect(lazy('controls/showObject.ts', 'features/object/ObjectPage.tsx')).toBeUndefined();
  expect(lazy('controls/SettingRow.tsx', 'features/object/ObjectPage.tsx')).toBe('controls stands below screens');
});

test('types come from everywhere below, and from nowhere above', () => {
  const type = (from: string, to: string) =>
    whyForbidden(place(`/app/src/${from}`), place(`/app/src/${to}`), { isType: true });
  expect(type('ui/rows/Row.tsx', 'core/objects/cloudObject.ts')).toBeUndefined();
  expect(type('core/app.ts', 'ui/theme/theme.ts')).toBe('core stands below ui');
});
