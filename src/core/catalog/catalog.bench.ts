import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { catalogText, setCatalogTexts } from '../texts/catalogTexts';
import { parseCatalog } from './parseCatalog';
import { smallDocument, smallType } from './smallDocument';

/** The ratio of two running times. Takes the best of many alternating runs, so that a busy machine slows both. */
function compare(one: () => unknown, other: () => unknown, runs = 60): number {
  const best = [one, other].map((work) => ({ work, time: Infinity }));
  for (let run = 0; run < runs; run++)
    for (const entry of best) {
      const began = performance.now();
      entry.work();
      entry.time = Math.min(entry.time, performance.now() - began);
    }
  return best[0]!.time / best[1]!.time;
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
  const [once, twice] = [families(20), families(40)];
  expect(
    compare(
      () => parseCatalog(twice),
      () => parseCatalog(once),
    ),
  ).toBeLessThan(2.5);
});

test('a text costs at most five reads of a map', () => {
  const texts = new Map(Array.from({ length: 3000 }, (_, index) => [`key.${index}`, { ru: 'текст', en: 'text' }]));
  setCatalogTexts(texts);
  const keys = [...texts.keys()];
  let sum = 0;
  const read = (length: (key: string) => number) => () => {
    for (let call = 0; call < 100_000; call++) sum += length(keys[call % 3000]!);
  };
  const plain = read((key) => texts.get(key)!.ru.length);
  const looked = read((key) => catalogText(key).length);
  expect(compare(looked, plain)).toBeLessThan(5);
  expect(sum).toBeGreaterThan(0);
});
