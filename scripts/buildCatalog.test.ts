import { afterAll, expect, test } from 'vitest';
import { checkedCatalog } from '../assets/schema/checkedCatalog';
import { checkConditions, checkItemName, joinFamilies } from '../assets/schema/joinCatalog';
import { type FamilySource, text } from '../assets/schema/source/source';
import { SourceCollector } from '../assets/schema/sourceCollector';
import { tileControls } from '../src/core/catalog/controls';
import { pageGraph } from '../src/core/catalog/graphs';
import { settingsLayout } from '../src/core/catalog/pageTabs';
import { parseCatalog } from '../src/core/catalog/parseCatalog';
import { pageMetrics } from '../src/core/catalog/readings';
import { previewCases } from '../src/core/catalog/samples/previewCases';
import { serviceActions } from '../src/core/catalog/serviceActions';
import { nameEntry, settingsSections } from '../src/core/catalog/settings';
import { errorFlags, statusTable } from '../src/core/catalog/statuses';
import { meansOn } from '../src/core/catalog/switches';
import { typeTitle } from '../src/core/catalog/typeFacts';
import type { JsonMap } from '../src/core/json/json';
import { setShownLanguage } from '../src/core/texts/language';
import { hasIcon } from '../tests/hasIcon';

const revision = { builtAt: '2026-01-01', contentHash: 'test' };
const { text: document } = checkedCatalog(() => revision);
const catalog = parseCatalog(document);
const types = [...catalog.types.keys()];

afterAll(() => setShownLanguage('ru'));

const leak: FamilySource = {
  code: 0x1003,
  class: 'leak',
  name: { singular: text('leak', 'Протечка', 'Leak'), plural: text('leaks', 'Протечки', 'Leaks') },
  icon: 'leak-sensor',
  config: {},
  types: [{ model: '001', lines: '002-00A 01B', generations: { Vudez: '00C' } }],
};

const withSetting = (...entries: JsonMap[]): FamilySource => ({
  ...leak,
  config: { settings: [{ id: 'general', groups: [entries] }] },
});

const scale = { min: 10, max: 90, step: 1 };
const max = { path: 'settings.max' };

test.each<[string, FamilySource]>([
  ['other.ts: Type 0x0100300A is already defined in leak.ts', { ...leak, types: [{ model: '00A' }] }],
  ['other.ts: unknown glyph "puddle"', { ...leak, icon: 'puddle' }],
  ['other.ts: unknown kind of tile "multiCirkuit"', { ...leak, config: { widget: { kind: 'multiCirkuit' } } }],
  ['other.ts: unknown kind of setting "togle"', withSetting({ kind: 'togle' })],
  ['other.ts: unknown question "link-prioryty"', withSetting({ kind: 'select', confirm: 'link-prioryty' })],
  ['other.ts: unknown action "conect-wifi"', withSetting({ kind: 'action', action: 'conect-wifi' })],
  [
    'other.ts: two settings write "settings.min"',
    withSetting({ kind: 'number', ...scale, path: 'settings.min' }, { kind: 'toggle', path: 'settings.min' }),
  ],
  ['other.ts: two settings write "settings.max"', withSetting({ kind: 'range', ...scale, handles: { min: max, max } })],
  [
    'other.ts: unknown preset 9 of the tile "circuit"',
    { ...leak, config: { widget: { kind: 'circuit' } }, presets: [{ preset: 9, size: 1 }] },
  ],
  ['other.ts: text "leak" has no English', { ...leak, config: { name: text('leak', 'Протечка', '') } }],
  ['other.ts: text "leak" differs from that in leak.ts', { ...leak, config: { name: text('leak', 'Вода', 'Leak') } }],
])('refuses wrong sources: %s', (message, other) => {
  const files = [
    ['leak.ts', leak],
    ['other.ts', other],
  ] as const;
  expect(() => joinFamilies(new SourceCollector(), files)).toThrow(message);
});

test('refuses an unknown condition of the menu', () => {
  checkConditions('menu/tabs.ts', { when: ['!demo', 'has-attention'] });
  expect(() => checkConditions('menu/tabs.ts', { when: ['!dmo'] })).toThrow('menu/tabs.ts: unknown condition');
});

test.each<JsonMap & { name: string }>([
  { name: 'diagnostiks', control: 'action' },
  { name: 'app-verson', control: 'info' },
  { name: 'hide-camera', control: 'input-toggle', local: 'hide-camera' },
])('refuses an unknown item of "More": $name', (item) => {
  expect(() => checkItemName('5-about.ts', item)).toThrow(`5-about.ts: unknown item "${item.name}"`);
});

test('types of other lines share the description of their base', () => {
  expect(catalog.config(0x1003006)).toBe(catalog.config(0x1003001));
  expect(catalog.types.get(0x2007003)).toMatchObject({ legacy: { base: '0x02007001', generation: 'Vudez' } });
  expect(catalog.widgetOf(0x1003006)).toBe(catalog.widgetOf(0x1003001));
});

test('every type has samples, and a tile for them', () => {
  const strange = types.filter((type) => {
    const cases = previewCases(type, catalog);
    const ids = new Set(cases.map(({ id }) => id));
    return ids.size !== cases.length || !catalog.widgetOf(type) || cases[0]?.sample.name === 'Объект';
  });
  expect(strange).toEqual([]);
});

test.each([
  ['hot water', 0x2008001, /^settings\.\w+\.setpoint\.value$/, 30, 75],
  ['hot water that ends legionella', 0x2008001, /antilegionella\.setpoint$/, 60, 80],
  ['a boiler’s hot water', 0x1024001, /dhw\.setpoint$/, 30, 80],
  ['a boiler’s coolant', 0x1024001, /coolant\.setpoint$/, 10, 90],
  ['rooms', 0x2005001, /^settings\.\w+\.setpoint\.value$/, 5, 35],
])('keeps the limits that protect against scalding and frost: %s', (_, type, path, lowest, highest) => {
  const controls = catalog
    .view(type, settingsSections)
    .flatMap(({ groups }) => groups.flat().map((one) => one.control));
  const found = controls.filter((control) => control.kind === 'number').filter((control) => path.test(control.path));
  const limits = [Math.min(...found.map(({ min }) => min)), Math.max(...found.map(({ max }) => max))];
  expect(limits).toEqual([lowest, highest]);
});

test.each([
  ['a guard that raises an alarm', 0x2002001, 8],
  ['a guard that waits until everybody has left', 0x2002001, 34],
  ['a reaction that raises an alarm', 0x2004001, 8],
  ['a valve that is opening', 0x1017001, 13],
])('the switch of %s switches it off', (_, type, status) => {
  const power = catalog.view(type, tileControls).find((control) => control.kind === 'toggle')!;
  expect([meansOn(power, status), power.lockedStatuses.includes(status)]).toEqual([true, false]);
});

const views = [
  typeTitle,
  nameEntry,
  tileControls,
  serviceActions,
  settingsSections,
  settingsLayout,
  statusTable,
  errorFlags,
  pageMetrics,
  pageGraph,
];

/** Collects texts that a user would see as a key. */
function keysIn(value: unknown, found: Set<string>): Set<string> {
  if (value instanceof Map) for (const item of value.values()) keysIn(item, found);
  else if (typeof value === 'object' && value !== null)
    for (const [name, item] of Object.entries(value)) {
      const isText = /caption|label|description|button|unit$|missing|hint/i.test(name);
      if (isText && typeof item === 'string' && /^[a-z]\w*(\.\w+)+$/i.test(item)) found.add(item);
      keysIn(item, found);
    }
  return found;
}

test.each(['ru', 'en'] as const)('no text shows as its key: %s', (language) => {
  setShownLanguage(language);
  const found = new Set<string>();
  for (const type of types) for (const view of views) keysIn(catalog.view<unknown>(type, view), found);
  expect([...found]).toEqual([]);
});

test('every icon can be drawn', () => {
  const sections = catalog.menu.tabs.flatMap((tab) => [
    tab,
    ...tab.sections,
    ...tab.sections.flatMap(({ items }) => items),
  ]);
  const icons = [...types.map((type) => catalog.iconOf(type)), ...sections.map(({ icon }) => icon)];
  expect([...new Set(icons)].filter((icon) => icon && !hasIcon(icon))).toEqual([]);
});
