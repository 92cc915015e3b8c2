/*
 * Checks that parseMenu refuses malformed menus with an exact message, fills in defaults for
 * absent members, and that condition words are evaluated as intended. Four small builders supply
 * valid parts with fixed keys, and a case overrides just the members it is about. The fixed keys
 * matter, since they reappear in the expected messages.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { CatalogFormatError } from './members';
import { menuConditionsHold, parseMenu } from './menu';

const item = (more: JsonMap = {}) => ({ control: 'action', caption: 'Language', ...more });
/**
 * An absent "collapsed" counts as true, and a collapsed section needs a caption, so the builder
 * sets false to stay valid without one.
 */
const section = (key: string, items: JsonMap[], more: JsonMap = {}) => ({ key, collapsed: false, items, ...more });
const tab = (more: JsonMap = {}) => ({ key: 'settings', screen: 's', icon: 'i', label: 'l', ...more });
/**
 * Puts one item into section "general" of tab "settings", which is why messages about it start
 * with "menu tab settings/general/".
 */
const withItem = (more: JsonMap) => [tab({ sections: [section('general', [item(more)])] })];

// The first text is both the test's name and the full expected message. The cases for repeated
// section keys and item names put one copy in the header and the other in a section, because both
// share one set of names.
test.each<[string, JsonMap]>([
  ['Expected list: menu.tabs', {}],
  ['Menu without tabs', { tabs: [] }],
  ['Duplicate menu tab: settings', { tabs: [tab(), tab()] }],
  ['Missing key: menu tab', { tabs: [tab({ key: 5 })] }],
  ['Missing screen: menu tab settings', { tabs: [tab({ screen: '' })] }],
  ['Invalid when: menu tab settings', { tabs: [tab({ when: ['a', ''] })] }],
  ['Invalid when: menu tab settings', { tabs: [tab({ when: 'x' })] }],
  ['Expected list: menu tab settings.sections', { tabs: [tab({ sections: {} })] }],
  [
    'Duplicate menu tab settings section: a',
    { tabs: [tab({ header: section('a', [item()]), sections: [section('a', [item()])] })] },
  ],
  [
    'Duplicate menu tab settings item name: x',
    { tabs: [tab({ header: section('a', [item({ name: 'x' })]), sections: [section('b', [item({ name: 'x' })])] })] },
  ],
  [
    'Collapsed section without caption: menu tab settings/general',
    { tabs: [tab({ sections: [{ key: 'general', items: [item()] }] })] },
  ],
  ['Empty section: menu tab settings/general', { tabs: [tab({ sections: [section('general', [])] })] }],
  ['Unknown control slider: menu tab settings/general/Language', { tabs: withItem({ control: 'slider' }) }],
  [
    'Item without path or local storage: menu tab settings/general/lang',
    { tabs: withItem({ control: 'input-toggle', name: 'lang' }) },
  ],
  [
    'Action/info item with a stored value: menu tab settings/general/Language',
    { tabs: withItem({ control: 'info', local: 'a' }) },
  ],
  ['Invalid path: menu tab settings/general/Language', { tabs: withItem({ control: 'badge', path: 'a..b' }) }],
  ['Choice without options: menu tab settings/general/Language', { tabs: withItem({ control: 'select', path: 'a' }) }],
  ['Unknown style bold: menu tab settings/general/Language', { tabs: withItem({ style: 'bold' }) }],
  ['Missing action: menu tab settings/general/Language trailing', { tabs: withItem({ trailing: { icon: 'i' } }) }],
])('refuses a menu: %s', (message, menu) => {
  // An error object makes toThrow compare the whole message; a plain string would also accept a
  // message that merely contains it.
  expect(() => parseMenu(menu)).toThrow(new CatalogFormatError(message));
});

test('fills in the defaults of an item', () => {
  // The null default must survive as null instead of being taken for absent, and the number 5 must
  // arrive as the text "5".
  const { tabs } = parseMenu({ tabs: withItem({ control: 'input-toggle', local: 'debug', default: null, target: 5 }) });
  const [parsed] = tabs[0]!.sections[0]!.items;
  expect(parsed).toMatchObject({ local: 'debug', defaultValue: null, target: '5', hasChevron: true, when: [] });
});

test('a "!" negates a condition word', () => {
  const holds = (word: string) => word === 'admin';
  // No words at all hold. With only "admin" true, "!demo" holds because "demo" does not, while
  // "!admin" fails.
  expect([[], ['admin', '!demo'], ['!admin']].map((words) => menuConditionsHold(words, holds))).toEqual([
    true,
    true,
    false,
  ]);
});
