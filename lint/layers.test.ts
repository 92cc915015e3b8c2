import { expect, test } from 'vitest';
import { placeOf, whyForbidden } from './layers.js';

test.each([
  ['core/json/read.ts', 'core/lists/feeds.ts', 'core/json must not import from core/lists'],
  ['core/objects/cloudObject.ts', 'core/model/typeCode.ts', 'allowed'],
  ['core/energy/meter.ts', 'core/json/read.ts', 'core/energy has no layer yet'],
  ['core/catalog/menu.ts', 'core/settings/appSettings.ts', 'core/catalog may import only '],
  ['core/app.ts', 'ui/theme/theme.ts', 'core must not import from ui'],
  ['ui/rows/Row.tsx', 'core/objects/cloudObject.ts', 'ui may import only '],
  ['ui/rows/Row.tsx', 'core/bound.ts', 'allowed'],
  ['controls/SettingRow.tsx', 'features/more/SettingsPage.tsx', 'controls must not import from screens'],
  ['features/more/SettingsPage.tsx', 'features/board/DashboardPage.tsx', 'must not import from features/board'],
  ['features/more/SettingsPage.tsx', 'features/more/old/profile.ts', 'other "old" folders may import'],
  ['core/lists/feeds.ts', 'core/model/old/kinds.ts', 'other "old" folders may import'],
  ['core/hub.ts', 'core/model/old/kinds.ts', 'allowed'],
  ['old/home/OldMainPage.tsx', 'controls/old/AccessRow.tsx', 'allowed'],
  ['app/routes.tsx', 'old/home/OldMainPage.tsx', 'allowed'],
])('%s imports %s: %s', (from, to, why) => {
  const answer = whyForbidden(placeOf(`/app/src/${from}`), placeOf(`/app/src/${to}`));
  expect(answer ?? 'allowed').toContain(why);
});

test('lazy imports may load other screens, from controls only in the files meant for it', () => {
  const lazy = (from: string, to: string) =>
    whyForbidden(placeOf(`/app/src/${from}`), placeOf(`/app/src/${to}`), { isLazy: true });
  expect(lazy('features/more/SettingsPage.tsx', 'features/board/DashboardPage.tsx')).toBeUndefined();
  expect(lazy('controls/showObject.ts', 'features/object/ObjectPage.tsx')).toBeUndefined();
  expect(lazy('controls/old/showRecord.ts', 'old/devices/ObjectWindow.tsx')).toBeUndefined();
  expect(lazy('controls/SettingRow.tsx', 'features/object/ObjectPage.tsx')).toContain('controls must not import');
});

test('types may be imported from every lower layer, but from no higher one', () => {
  const type = (from: string, to: string) =>
    whyForbidden(placeOf(`/app/src/${from}`), placeOf(`/app/src/${to}`), { isType: true });
  expect(type('ui/rows/Row.tsx', 'core/objects/cloudObject.ts')).toBeUndefined();
  expect(type('core/app.ts', 'ui/theme/theme.ts')).toContain('core must not import from ui');
  expect(type('features/more/SettingsPage.tsx', 'old/home/stories.ts')).toContain('"old" folders may import');
});
