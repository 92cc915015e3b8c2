import { expect, test } from 'vitest';
import type { JsonMap } from '../../json/json';
import type { StatusBand } from '../graphs';
import { objectGraph } from './graph';
import { laneStatus, objectError, objectReading, objectStatus, objectStatusText } from './status';
import { openTestObject } from './testObject';

const measured = { value: { unit: 'one', precision: 1 }, statusesWithValue: [7] };
const named = { name: { 7: 'Тепло', 8: 'Нет сети' }, color: { 7: '12ab3f', 0: '12ab' } };

test.each<[string, JsonMap, JsonMap, string, string | undefined]>([
  ['a reading with its unit', measured, { state: { status: 7, value: 21.46 } }, '21,5one по-русски', undefined],
  ['a state without a reading', measured, { state: { status: 0, value: 21.46 } }, 'states.0 по-русски', undefined],
  ['a reading that is no number', measured, { state: { status: 7, value: '21' } }, 'states.7 по-русски', undefined],
  ['an unknown state', {}, { state: { status: 77 } }, '—', undefined],
  [
    'the unit that the user has given',
    { value: { unit: '', customUnit: true }, statusesWithValue: [7] },
    { state: { status: 7, value: 3 }, customization: { unit: ' бар' } },
    '3 бар',
    undefined,
  ],
  ["the user's name and colour", {}, { state: { status: 7 }, customization: named }, 'Тепло', '#12ab3f'],
  ['no broken colour', {}, { state: { status: 0 }, customization: named }, 'states.0 по-русски', undefined],
  [
    'the user’s name for an alarm, on a mains sensor without mains',
    {},
    { type: 0x1009001, state: { status: 60 }, customization: named },
    'Нет сети',
    undefined,
  ],
])('shows %s', (_, config, json, text, colour) => {
  const { object } = openTestObject(config, json);
  expect(objectStatusText(object)).toBe(text);
  expect(objectStatus(object).colour).toBe(colour);
});

test('labels the values in a lane of a chart', () => {
  const band = { line: 1, caption: 'one', otherColor: 'gray' };
  const values = [{ value: 1, label: 'words', color: 'green' }];
  const graph = {
    bands: [
      { ...band, values },
      { ...band, line: 2 },
    ],
  };
  const { object } = openTestObject({ graph }, { customization: { name: { 78: 'Тепло' } } });
  const label = (line: number, code: number) => {
    const status = laneStatus(object, objectGraph(object)!.series.get(line) as StatusBand, code);
    return [status.label, status.colour];
  };
  expect([label(1, 1), label(1, 77)]).toEqual([
    ['words', '#00aa6f'],
    ['one по-русски 77', '#69737d'],
  ]);
  expect([label(2, 77), label(2, 78), label(2, 7)]).toEqual([
    ['77', undefined],
    ['Тепло', undefined],
    ['states.7 по-русски', undefined],
  ]);
});

test.each([
  ['has none', [7], undefined],
  ['has one too', [0, 7], 20],
])('shows no reading while a change to another state is pending that %s', async (_, statusesWithValue, reading) => {
  const { object } = openTestObject({ ...measured, statusesWithValue }, { state: { status: 7, value: 20 } });
  await object.sendObjectCommand(23, { state: false }, new Set(['state']), { 'state.status': 0 });
  expect(objectReading(object)).toBe(reading);
  expect(objectStatusText(object)).toBe('states.0 по-русски');
});

test.each<[JsonMap, JsonMap]>([
  [{}, { isActive: false, code: '—', description: '' }],
  [{ code: 0 }, { isActive: false, code: '0', description: '' }],
  [
    { code: 5, text: 'words' },
    { isActive: true, code: '5', description: 'one по-русски' },
  ],
  [
    { code: 6, display: '-', diagnostic: 'words' },
    { isActive: true, code: '6', description: 'words' },
  ],
  [
    { code: 6, display: 'E6', text: '', diagnostic: 1 },
    { isActive: true, code: 'E6', description: '1' },
  ],
  [
    { code: { id: 6 }, text: { en: 'words' } },
    { isActive: true, code: '{"id":6}', description: '{"en":"words"}' },
  ],
])('reads the error %j', (error, expected) => {
  const paths = { code: 'e.code', display: 'e.display', text: 'e.text', diagnostic: 'e.diagnostic' };
  const { object } = openTestObject({ errorPaths: { ...paths, codes: { 5: 'one' } } }, { e: error });
  expect(objectError(object)).toEqual(expected);
});

test('a chart stays the same record until its lines or units change', () => {
  const line = (number: number, more: JsonMap = {}) => ({ line: number, ...more });
  const second = line(3, { visibleWhen: { path: 'settings.second', equals: true } });
  const panel = { unit: 'one', unitPath: 'customization.unit', series: [line(2), second] };
  const { object } = openTestObject({ graph: { panels: [panel] } }, { settings: { second: false } });
  const first = objectGraph(object);
  expect(first?.order).toEqual([2]);
  object.applySnapshot({ state: { status: 0 } });
  expect(objectGraph(object)).toBe(first);
  object.applySnapshot({ customization: { unit: 'бар' } });
  expect([...objectGraph(object)!.axes.values()].map(({ unit }) => unit)).toEqual(['бар']);
  object.applySnapshot({ settings: { second: true } });
  expect(objectGraph(object)!.order).toEqual([2, 3]);
});
