import { afterEach, expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { type CatalogTexts, catalogText, hasCatalogText, type Label, labelText, setCatalogTexts } from './catalogTexts';
import { setShownLanguage } from './language';

const texts: CatalogTexts = new Map<string, JsonMap>([
  ['pair', { ru: 'оба', en: 'both' }],
  ['russian', { ru: 'русский' }],
  ['app.openProgram', { ru: 'Программа {name}', en: 'Program {name}' }],
]);

afterEach(() => {
  setCatalogTexts(new Map());
  setShownLanguage('ru');
});

test('looks in the language shown, then in Russian, then takes the key', () => {
  setCatalogTexts(texts);
  setShownLanguage('en');
  expect(['pair', 'russian', 'neither', 'constructor'].map((key) => catalogText(key))).toEqual([
    'both',
    'русский',
    'neither',
    'constructor',
  ]);
  expect(['pair', 'russian'].map(hasCatalogText)).toEqual([true, false]);
});

test('has built-in texts for a few keys, and fills in values', () => {
  expect(catalogText('app.inversionRelayOff', { device: '$&' })).toBe('Инверсия: реле отключено — $& работает');
  expect(catalogText('app.openProgram')).toBe('Открыть программу');
  setCatalogTexts(texts);
  expect(catalogText('app.openProgram', { name: 1 })).toBe('Программа 1');
});

test('a label is a key or carries its texts', () => {
  setCatalogTexts(texts);
  setShownLanguage('en');
  const labels: Label[] = [
    'pair',
    { key: 'pair', en: 'x' },
    { key: 'new', ru: 'новый', en: 'new one' },
    { ru: 'мой' },
    5,
  ];
  expect(labels.map((label) => labelText(label))).toEqual(['both', 'both', 'new one', 'мой', '']);
});
