import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { applyPatch } from '../json/patches';
import { readJsonPath } from '../json/read';
import { CloudObject } from './cloudObject';
import { applyObjectEvent } from './objectEvents';

/** The shortest of several runs, in milliseconds. */
function timeOf(work: () => unknown, runs = 60): number {
  const times = Array.from({ length: runs }, () => {
    const began = performance.now();
    work();
    return performance.now() - began;
  });
  return Math.min(...times);
}

const members = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, i) => [`m${i}`, i]));

test('a read three keys deep takes at most 8 times as long as one by hand', () => {
  // Like the cloud's objects they differ in their members, else a read by hand costs next to nothing.
  const objects = Array.from({ length: 200 }, (_, id) => {
    const others = members(id % 17);
    return { ...others, a: { ...others, b: { ...others, c: id } } };
  });
  const keys = ['a', 'b', 'c'];
  let sum = 0;
  const repeat = (read: (json: (typeof objects)[0]) => number) => () => {
    for (let round = 0; round < 500; round++) for (const json of objects) sum += read(json);
  };
  const byHand = timeOf(repeat((json) => json?.a?.b?.c));
  const byPath = timeOf(repeat((json) => readJsonPath(keys, json, 'integer')!));
  expect(sum).toBeGreaterThan(0);
  expect(byPath / byHand).toBeLessThan(8);
});

test('a patch costs the same in a large document', () => {
  const patch = (count: number) => {
    const document: JsonMap = { a: { b: { c: members(count) } }, ...members(count) };
    return timeOf(() => {
      for (let i = 0; i < 5000; i++) applyPatch(document, { jsonpath: '$.a.b.c.m5', value: i });
    });
  };
  patch(100);
  expect(patch(10_000) / patch(100)).toBeLessThan(2);
});

test('an event on the state costs an object the same whatever settings it has', () => {
  const change = (count: number) => {
    const object = new CloudObject({ id: 1, state: { status: 1 }, settings: members(count) });
    return timeOf(() => {
      for (let i = 0; i < 2000; i++)
        applyObjectEvent(object, 'update', { updates: [{ jsonpath: '$.state.status', value: i }] });
    });
  };
  change(50);
  expect(change(5000) / change(50)).toBeLessThan(2);
});
