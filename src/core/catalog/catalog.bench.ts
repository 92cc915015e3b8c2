import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { catalogText, setCatalogTexts } from '../texts/catalogTexts';
import { parseCatalog } from './parseCatalog';
import { smallDocument, smallType } from './smallDocument';

/** The shortest of several runs, in milliseconds. */
function timeOf(work: () => unknown, runs = 15): number {
  const times = Array.from({ length: runs }, () => {
    const began = performance.now();
    work();
    return performance.now() - began;
  });
  return Math.min(...times);
}

const families = (count: number) => {
  const entry = (id: number) => ({ id, kind: 'number', path: `a.${id}`, min: 0, max: 1, step: 1 });
  const settings = [{ id: 'a', groups: [Array.from({ length: 20 }, (_, id) => entry(id + 1))] }];
  const types = Array.from({ length: count }, (_, family): JsonMap[] =>
    [1, 2, 3, 4].map((model) => smallType(`0x1${(family + 1).toString(16).padStart(3, '0')}00${model}`, { settings })),
  );
  return JSON.stringify(smallDocument(types.flat()));
};

test('parsing twice the families takes at most 2.5 times as long', () => {
  const [once, twice] = [families(100), families(200)];
  expect(timeOf(() => parseCatalog(twice)) / timeOf(() => parseCatalog(once))).toBeLessThan(2.5);
});

test('a text costs at most five reads of a map', () => {
  const texts = new Map(Array.from({ length: 3000 }, (_, index) => [`key.${index}`, { ru: 'текст', en: 'text' }]));
  setCatalogTexts(texts);
  const keys = [...texts.keys()];
  let sum = 0;
  const read = (length: (key: string) => number) => () => {
    for (let call = 0; call < 100_000; call++) sum += length(keys[call % 3000]!);
  };
  const plain = timeOf(read((key) => texts.get(key)!.ru.length));
  const looked = timeOf(read((key) => catalogText(key).length));
  expect(sum).toBeGreaterThan(0);
  expect(looked / plain).toBeLessThan(5);
});
