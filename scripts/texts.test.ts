import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { buildTexts } from './texts';

let root: string;
beforeEach(() => {
  root = mkdtempSync(path.join(tmpdir(), 'texts-'));
  mkdirSync(path.join(root, 'assets/translations/source'), { recursive: true });
  for (const folder of ['a', 'app', 'ui']) mkdirSync(path.join(root, 'src', folder), { recursive: true });
});
afterEach(() => rmSync(root, { recursive: true }));

const write = (file: string, text: unknown) =>
  writeFileSync(path.join(root, file), typeof text === 'string' ? text : JSON.stringify(text, null, 2));
const read = (locale: string) =>
  JSON.parse(readFileSync(path.join(root, `assets/translations/${locale}.json`), 'utf8'));

test('joins the files, a file for each language', async () => {
  write('assets/translations/source/ui.json', { Close: { ru: 'Закрыть', en: 'Close' } });
  write('assets/translations/source/app.json', {
    "Can't": { ru: 'Нельзя', en: "Can't" },
    'days.few': { ru: '{} дня' },
    'days.other': { ru: '{} дня', en: '{} days' },
  });
  write('src/a.ts', `translate("Can't"); translate(isOn ? 'Close' : "Can't"); pluralText('days', 3); translate(key)`);
  expect(await buildTexts(root)).toEqual([]);
  expect(read('ru-RU')).toEqual({ Close: 'Закрыть', "Can't": 'Нельзя', 'days.few': '{} дня', 'days.other': '{} дня' });
  expect(read('en-US')).toEqual({ Close: 'Close', "Can't": "Can't", 'days.other': '{} days' });
});

test('reports the file and key of every missing or duplicate text', async () => {
  write('assets/translations/source/a.json', { one: { ru: 'а', en: 'a' }, two: { ru: 'б' }, three: { en: 'c' } });
  write(
    'assets/translations/source/b.json',
    '{\n  "one": { "ru": "в", "en": "a" },\n  "x": {},\n  "x": { "ru": "x", "en": "x" }\n}',
  );
  write('src/a.tsx', `<b>{translate(\n'four', 1)}{translate(isOn ? 'one' : 'five')}</b>; pluralText('six', 1)`);
  expect(await buildTexts(root)).toEqual([
    'a.json: "two" has no English text',
    'a.json: "three" has no Russian text',
    'b.json: there is no folder src/b',
    'b.json: "x" is defined twice',
    'b.json: "one" has a different text in another file',
    'a.tsx: "four" has no text in assets/translations/source',
    'a.tsx: "five" has no text in assets/translations/source',
    'a.tsx: "six.other" has no text in assets/translations/source',
  ]);
});
