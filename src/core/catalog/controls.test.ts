import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { parseControl, type TextControl } from './controls';

const parse = (source: JsonMap) => parseControl({ id: 'p1', path: 'settings.a.3', ...source }, (key) => `<${key}>`);
const scale = { min: 0, max: 10, step: 1 };

test.each<[JsonMap, string]>([
  [{ kind: 'number' }, 'number "p1": нет min'],
  [{ kind: 'number', min: 0, max: 1 }, 'number "p1": нет step'],
  [{ kind: 'range', ...scale }, 'range "p1": нет handles'],
  [{ kind: 'objects' }, 'objects "p1": нет limit'],
  [{ kind: 'otc', outside: { min: 0, max: 1 } }, 'otc "p1": нет setpoint'],
  [{ kind: 'circuits', field: 'a' }, 'circuits "p1": нет circuitClass'],
  [{ kind: 'boiler-model' }, 'boiler-model "p1": нет command'],
])('refuses %j', (source, message) => {
  expect(() => parse(source)).toThrow(message);
});

test.each<[JsonMap, JsonMap]>([
  [{ kind: 'slider' }, { kind: 'unknown', name: 'slider' }],
  [
    { kind: 'boiler-model', command: 0 },
    { kind: 'boiler-model', command: 0 },
  ],
  [{ kind: 'schedule', slotsPerDay: 24, options: [{ value: 1, color: 'red' }] }, { slot: 'hour' }],
  [{ kind: 'color' }, { namePath: 'customization.name.3' }],
  [
    { kind: 'otc', outside: { min: -40, max: 20 }, setpoint: { min: 20, max: 90 }, maxPoints: 5 },
    { unit: '°C', precision: 1, outside: { min: -40, max: 20, isInverted: true } },
  ],
  [
    { kind: 'range', ...scale, handles: { max: { path: 'b', caption: 'c' } }, scalePaths: ['a', ''] },
    { upper: { path: 'b', caption: '<c>' }, precision: 0 },
  ],
  [
    { kind: 'select', options: [{ label: 'x' }], optionsBy: { path: 5, options: {} } },
    { options: [{ value: 'null' }] },
  ],
])('reads %j', (source, expected) => {
  expect(parse(source)).toMatchObject(expected);
});

test('ignores a malformed set of allowed characters', () => {
  const allowed = (characters: string) => (parse({ kind: 'text', allowed: characters }) as TextControl).allowed;
  expect(['5', 'a', '55'].map((text) => allowed('0-9')!.test(text))).toEqual([true, false, false]);
  expect(['-', '#'].map((text) => allowed(String.raw`\w-.\#`)!.test(text))).toEqual([true, true]);
  expect(allowed('z-a')).toBeUndefined();
});
