import { describe, expect, test } from 'vitest';
import type { Json, JsonMap } from './json';
import { entriesInOrder, parseCloudJson } from './order';
import { applyPatch, parsePatchPath, touchedPaths } from './patches';
import { mapEntriesAt, mapsAt, readJsonPath } from './read';
import { deepCopyJson, setJsonAtPath } from './write';

const keysOf = (map: Json) => entriesInOrder(map as JsonMap).map(([key]) => key);

describe('order of members', () => {
  test('number-like keys keep the places that the cloud gave them', () => {
    const text = '{"objects":{"30":{"9":0,"1":0},"name":1,"4" : 2,"5":3},"a\\"7":"1\\":"}';
    const json = parseCloudJson(text) as JsonMap;
    expect(json).toEqual(JSON.parse(text));
    expect(keysOf(json.objects!)).toEqual(['30', 'name', '4', '5']);
    expect(keysOf((json.objects as JsonMap)['30']!)).toEqual(['9', '1']);
  });

  test('patches and copies keep the order, a new member is the last', () => {
    const json = parseCloudJson('{"sorted":{"2":0,"7":0},"other":{"30":0,"4":0},"empty":{}}') as JsonMap;
    for (const path of ['sorted', 'other', 'empty']) {
      for (const key of [5, 3]) applyPatch(json, { jsonpath: path, operation: 'add', key, value: 1 });
    }
    applyPatch(json, { jsonpath: 'other', operation: 'delete', key: 30 });
    applyPatch(json, { jsonpath: 'other.4', value: 8 });
    const copy = deepCopyJson(json);
    applyPatch(json, { jsonpath: 'other', operation: 'add', key: 1, value: 1 });
    expect(['sorted', 'other', 'empty'].map((key) => keysOf(copy[key]!))).toEqual([
      ['2', '7', '5', '3'],
      ['4', '5', '3'],
      ['5', '3'],
    ]);
    expect(keysOf(json.other!)).toEqual(['4', '5', '3', '1']);
  });
});

test('everything except maps is skipped', () => {
  const json = parseCloudJson('{"list":[{"a":1},null,5,[]],"map":{"7":{"a":1},"x":null,"2":{},"y":[]}}');
  expect(mapsAt(['list'], json)).toEqual([{ a: 1 }]);
  expect(mapEntriesAt(['map'], json)).toEqual([
    ['7', { a: 1 }],
    ['2', {}],
  ]);
  expect([mapsAt(['map'], json), mapEntriesAt(['list'], json)]).toEqual([[], []]);
});

test.each<[Json, Parameters<typeof readJsonPath>[2], unknown]>([
  ['42', 'integer', 42],
  [-42.9, 'integer', -42],
  [true, 'integer', 1],
  ['x', 'integer', undefined],
  [5, 'number', 5],
  ['5', 'number', undefined],
  [1, 'boolean', true],
  [2, 'boolean', false],
  ['false', 'boolean', false],
  ['yes', 'boolean', undefined],
  ['1', 'flag', true],
  [1, 'flag', true],
  [true, 'flag', true],
  ['0', 'flag', false],
  [null, 'flag', undefined],
  [5, 'text', undefined],
  [null, 'text', undefined],
  [[1, null, 'a'], 'texts', ['1', 'null', 'a']],
  [[-1.5, '2', false, null, 'a'], 'integers', [-2, 2, 0]],
  [[], 'map', undefined],
  [{}, 'list', undefined],
])('%j read as %s gives %j', (value, type, expected) => {
  expect(readJsonPath(['a', 'b'], { a: { b: value } }, type)).toEqual(expected);
});

test('a path that ends early gives undefined, or an empty text after null', () => {
  expect(readJsonPath(['a', 'b'], { a: null }, 'text')).toBe('');
  expect(readJsonPath(['a', 'b'], { a: null }, 'integer')).toBeUndefined();
  expect(readJsonPath(['a', '0'], { a: ['x'] }, 'text')).toBeUndefined();
  expect(readJsonPath(['constructor', 'name'], {}, 'text')).toBeUndefined();
});

test('writing creates the missing maps', () => {
  const map: JsonMap = { config: null, flags: { a: 1 }, number: 3 };
  setJsonAtPath(map, ['config', 'name'], 'x');
  setJsonAtPath(map, ['flags', 'b', 'c'], 2);
  setJsonAtPath(map, ['number', 'a'], 4);
  setJsonAtPath(map, [], 5);
  setJsonAtPath(map, ['__proto__', 'stolen'], 6);
  expect(map).toEqual({ config: { name: 'x' }, flags: { a: 1, b: { c: 2 } }, number: { a: 4 } });
  expect('stolen' in {}).toBe(false);
});

test('a patch path is split into segments', () => {
  expect(parsePatchPath('$.settings.list[2].name')).toEqual(['settings', 'list', '2', 'name']);
  expect(['$', '', '$[0]'].map(parsePatchPath)).toEqual([[], [], ['0']]);
});

describe('patches', () => {
  test.each<[string, JsonMap, JsonMap]>([
    ['update', { jsonpath: '$.a.b', value: 9 }, { a: { b: 9 }, list: [1, 2, 3] }],
    ['update in a list', { jsonpath: '$.list[1]', value: 9 }, { a: { b: 1 }, list: [1, 9, 3] }],
    ['add', { jsonpath: '$', operation: 'add', key: 7, value: 9 }, { a: { b: 1 }, list: [1, 2, 3], 7: 9 }],
    ['delete', { jsonpath: '$.a', operation: 'delete', key: 'b' }, { a: {}, list: [1, 2, 3] }],
    [
      'insert',
      { jsonpath: 'list', operation: 'insert', key: 1, value: [8, 9] },
      { a: { b: 1 }, list: [1, 8, 9, 2, 3] },
    ],
    ['insert at −1', { jsonpath: 'list', operation: 'insert', key: -1, value: 9 }, { a: { b: 1 }, list: [1, 2, 3, 9] }],
    ['insert at −2', { jsonpath: 'list', operation: 'insert', key: -2, value: 9 }, { a: { b: 1 }, list: [1, 9, 2, 3] }],
    ['insert far', { jsonpath: 'list', operation: 'insert', key: 10, value: 9 }, { a: { b: 1 }, list: [1, 2, 3, 9] }],
    ['extract', { jsonpath: 'list', operation: 'extract', key: -1 }, { a: { b: 1 }, list: [1, 2] }],
    ['extract nothing', { jsonpath: 'list', operation: 'extract', key: 5 }, { a: { b: 1 }, list: [1, 2, 3] }],
    ['remove', { jsonpath: 'list', operation: 'remove', value: 2 }, { a: { b: 1 }, list: [1, 3] }],
    ['replace', { jsonpath: 'list', operation: 'replace', key: 1, value: 9 }, { a: { b: 1 }, list: [1, 9, 3] }],
  ])('%s', (_, operation, expected) => {
    const document = { a: { b: 1 }, list: [1, 2, 3] };
    expect(applyPatch(document, operation)).toBe(true);
    expect(document).toEqual(expected);
  });

  test.each<JsonMap>([
    {},
    { jsonpath: '$', value: 1 },
    { jsonpath: '$.a.b.c', value: 1 },
    { jsonpath: '$.missing.b', value: 1 },
    { jsonpath: '$.list[3]', value: 1 },
    { jsonpath: '$.list.01', value: 1 },
    { jsonpath: '$.list', operation: 'replace', key: 3, value: 1 },
    { jsonpath: '$.list', operation: 'insert', key: 'x', value: 1 },
    { jsonpath: '$.a', operation: 'unknown', key: 'b' },
    { jsonpath: '$.__proto__.x', value: 1 },
    { jsonpath: '$.__proto__', value: { x: 1 } },
    { jsonpath: '$', operation: 'add', key: '__proto__', value: { x: 1 } },
    { jsonpath: '$.constructor.x', value: 1 },
  ])('%j fits nowhere', (operation) => {
    const document = { a: { b: 1 }, list: [1, 2, 3] };
    expect(applyPatch(document, operation)).toBe(false);
    expect(document).toEqual({ a: { b: 1 }, list: [1, 2, 3] });
    expect('x' in document).toBe(false);
  });
});

test('a command touches the paths of its operations or of its new values', () => {
  const data: Json = [
    { jsonpath: '$.settings.a', value: 1 },
    { jsonpath: '$.links', operation: 'add', key: 7, instance: { id: '5' } },
    { jsonpath: '$.name', instance: { id: 6 } },
    'x',
  ];
  expect([...touchedPaths(5, data)]).toEqual(['settings.a', 'links.7']);
  const command = { object_id: 5, data: { settings: { a: 1, b: { c: [2] } } } };
  expect([...touchedPaths(5, command)]).toEqual(['settings.a', 'settings.b.c']);
  expect(touchedPaths(6, command).size).toBe(0);
});
