/*
 * Checks the catalog reader from end to end: small documents go in as JSON text, and the tests
 * look at the error or at the types, families, views and icons that come out. The documents are
 * built from a minimal one, with the members that a test is about added, replaced or deleted.
 * Expected names depend on the shown language, which the tests share, so a test that switches it
 * has to restore Russian.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { setShownLanguage } from '../texts/language';
import { parseCatalog, readCatalog } from './parseCatalog';
import { settingsSections } from './settings';
import { smallDocument, smallType } from './smallDocument';
import { typeName, typeTitle } from './typeFacts';

const parse = (document: JsonMap) => parseCatalog(JSON.stringify(document));
const control = (id: string) => ({ id, kind: 'toggle', path: 'a' });
/**
 * Each tuple is a section id followed by the ids of its controls. ['a', 'x'] gives section "a"
 * with one group that holds toggle "x"; ['a'] gives a section whose only group is empty.
 */
const settings = (...sections: [string, ...string[]][]) => ({
  settings: sections.map(([id, ...controls]) => ({ id, groups: [controls.map(control)] })),
});
/**
 * Describes state 7 validly; the given values come last and so can spoil a single member.
 */
const state = (values: JsonMap) => ({ states: { states: { 7: { name: 'norm', key: 'one', ...values } } } });

// Messages show type codes in decimal: 0x1028001 is 16941057. The case with control "x" in
// sections "a" and "b" shows that control ids must be unique across the whole type, not just
// within a section.
test.each<[string, JsonMap]>([
  ['Unsupported catalog format', smallDocument([], { format: 2 })],
  ['Unsupported catalog format', smallDocument([], { revision: 'main' })],
  ['Negative catalog key: -1', smallDocument([], { states: { states: { '-1': { name: 'a', key: 'one' } } } })],
  ['Invalid state presentation', smallDocument([], state({ tone: 'pink' }))],
  ['Invalid state presentation', smallDocument([], state({ key: '' }))],
  ['Invalid minimal app version: v2', smallDocument([], { app: { minVersion: 'v2' } })],
  ['Invalid minimal app version: 2', smallDocument([], { app: { minVersion: 2 } })],
  ['Front catalog without app.menu', smallDocument([], { app: {} })],
  ['Missing name/icon: 16941057', smallDocument([smallType('0x1028001', { name: '' })])],
  ['Duplicate/empty section: 16941057/a', smallDocument([smallType('0x1028001', settings(['a'], ['a']))])],
  ['Duplicate/empty control: 16941057/x', smallDocument([smallType('0x1028001', settings(['a', 'x'], ['b', 'x']))])],
  [
    'Invalid category membership: mixed',
    smallDocument([], {
      objects: {
        devices: {
          mixed: {
            class: 'mixed',
            name: { singular: 'one', plural: 'many' },
            types: [smallType('0x1028001'), smallType('0x1029002')],
          },
        },
      },
    }),
  ],
])('refuses a document: %s', (message, document) => {
  // A text matches any part of the message, so these cases don't pin its full wording.
  expect(() => parse(document)).toThrow(message);
});

test('names every missing text, those of the screens first', () => {
  const document = smallDocument();
  const { keys } = document.i18n as { keys: Record<string, JsonMap> };
  // One text goes entirely and the other loses only its English form, yet both count as missing.
  // The screen text is deleted second but must be named first.
  delete keys['states.7'];
  delete keys['app.modeOwn']!.en;
  expect(() => parse(document)).toThrow('Missing presentation texts: app.modeOwn, states.7');
});

test('reads types, families and revision', () => {
  const catalog = parse(smallDocument([smallType('0x1028001'), smallType('0x1028002')]));
  expect([...catalog.types.keys()]).toEqual([16941057, 16941058]);
  // The family's key is the type code with its last three hex digits cleared, so 0x1028001 and
  // 0x1028002 both fall under 0x1028000.
  expect(catalog.families.get(0x1028000)).toMatchObject({ icon: 'qci-leak-sensor', codes: [16941057, 16941058] });
  expect(catalog.revision).toMatchObject({ channel: 'stable', contentHash: 'small' });
  expect(catalog.states.get(0)).toEqual({ name: 'noConnection', tone: 'muted', key: 'states.0' });
});

test('builds a view once for each type and language, and never changes it', () => {
  const catalog = readCatalog(JSON.stringify(smallDocument([smallType('0x1028001')])));
  let count = 0;
  // Returns a new number with each build, so the value read tells which build it came from.
  const view = { empty: [0], build: () => [++count] };
  const read = () => catalog.view(0x1028001, view)[0];
  for (let draw = 0; draw < 100; draw++) read();
  expect(count).toBe(1);
  setShownLanguage('en');
  // A switch of language causes a second build, hence 2.
  expect([read(), catalog.view(0x1028001, typeName)]).toEqual([2, 'one in English']);
  // Going back must find the first result, 1, still stored beside the English one. It also
  // restores the language that later tests expect in their titles.
  setShownLanguage('ru');
  expect([read(), catalog.view(0x1028001, typeName)]).toEqual([1, 'one по-русски']);
  // Views and configs are shared between readers, so a write to either has to throw instead of
  // changing what others see.
  expect(() => catalog.view(0x1028001, view).push(5)).toThrow(TypeError);
  expect(() => Object.assign(catalog.config(0x1028001)!, { name: 'x' })).toThrow(TypeError);
  // The document has no type 0x1028002, so the view's "empty" value is returned and nothing is
  // built.
  expect(catalog.view(0x1028002, view)).toEqual([0]);
});

test('finds the icon of a type through its base types, and of an unknown model through its family', () => {
  const catalog = parse(
    smallDocument([
      smallType('0x1028001'),
      smallType('0x1029001', { icon: 'old' }, { legacy: { base: '0x01028001' } }),
      smallType('0x102A001', { icon: 'unknown' }, { legacy: { base: '0x0102A001' } }),
    ]),
  );
  // The first type has no usable icon and takes that of its base, 0x1028001. The second names
  // itself as base, which must not loop, and ends with the universal icon because it is known.
  // Nothing related to 0x1fff001 is in the catalog, so it has none. 0x1028fff is unknown too, but
  // its family 0x1028000 is represented by 0x1028001.
  expect([0x1029001, 0x102a001, 0x1fff001, 0x1028fff].map((type) => catalog.iconOf(type))).toEqual([
    'qci-leak-sensor',
    'qci-universal-block',
    undefined,
    'qci-leak-sensor',
  ]);
});

test('adds the variant to the title, but not that of wired ports', () => {
  const catalog = parse(
    smallDocument([smallType('0x1028001', { variant: 'LoRa' }), smallType('0x1028002', { variant: 'Д1–Д5' })]),
  );
  expect([0x1028001, 0x1028002].map((type) => catalog.view(type, typeTitle))).toEqual([
    'one по-русски LoRa',
    'one по-русски',
  ]);
});

test('drops placeholder descriptions', () => {
  // The ids are numbered because a repeated control id would make the document invalid.
  // "Descriptions" guards against matching a mere prefix: it starts like a placeholder but must
  // stay.
  const entries = ['Description 2', 'Описание поля', 'Descriptions'].map((description, index) => ({
    ...control(`c${index}`),
    description,
  }));
  const catalog = parse(smallDocument([smallType('0x1028001', { settings: [{ id: 'a', groups: [entries] }] })]));
  const [section] = catalog.view(0x1028001, settingsSections);
  // Only the description is dropped; the entries themselves remain, in their order.
  expect(section!.groups[0]!.map((entry) => entry.description)).toEqual([undefined, undefined, 'Descriptions']);
});
