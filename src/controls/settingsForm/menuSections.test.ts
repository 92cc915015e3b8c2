import { expect, test } from 'vitest';
import { parseMenu } from '../../core/catalog/menu';
import type { JsonMap } from '../../core/json/json';
import { menuSections } from './menuSections';

const sectionsWith = (...items: JsonMap[]) =>
  parseMenu({
    tabs: [
      {
        key: 'more',
        screen: 'settings',
        icon: 'i',
        label: 'l',
        sections: [{ key: 's', collapsed: false, items: items.map((item) => ({ caption: 'c', ...item })) }],
      },
    ],
  }).tabs[0]!.sections;

const call = () => {};
const local = { get: () => 1, set: async () => {} };

test('an unknown Material icon is left out', () => {
  const icons = ['qci-lock', 'material:privacy_tip', 'material:send_time_extension_rounded', 'material:home'];
  const [section] = menuSections(sectionsWith(...icons.map((icon) => ({ control: 'info', icon }))), {}, () => false);
  expect(section!.fields.map(({ icon }) => icon)).toEqual([...icons.slice(0, 3), undefined]);
});

test.each<[string, JsonMap, boolean]>([
  ['acts', { control: 'action', name: 'known' }, true],
  ['has an action without a handler', { control: 'action', name: 'unknown' }, false],
  ['is named like a member of every object', { control: 'action', name: 'constructor' }, false],
  ['only informs', { control: 'info', name: 'unknown' }, true],
  ['calls a contact', { control: 'action', action: 'call', target: '1' }, true],
  ['has an action that the app does not know', { control: 'info', action: 'dance', target: '1' }, false],
  ['is kept on the phone', { control: 'input-toggle', name: 'stored', local: 'a' }, true],
  ['is kept on the phone without a handler for that', { control: 'input-toggle', name: 'known', local: 'a' }, false],
  ['is only for others', { control: 'action', name: 'known', when: ['admin'] }, false],
  ['is not for others', { control: 'action', name: 'known', when: ['!admin'] }, true],
  ['is hidden', { control: 'action', name: 'known', hidden: true }, false],
])('whether the menu shows an item that %s', (_, item, isShown) => {
  const handlers = { known: { onPress: call }, stored: { local } };
  const contact = (action: string) => (action === 'call' ? call : undefined);
  const [section] = menuSections(sectionsWith(item), handlers, () => false, { contact });
  expect(section!.fields.length).toBe(isShown ? 1 : 0);
});
