import { beforeAll, expect, test } from 'vitest';
import { openTestObject } from '../../../core/catalog/binding/testObject';
import type { JsonMap } from '../../../core/json/json';
import { CloudObject } from '../../../core/objects/cloudObject';
import { setTexts } from '../../../core/texts/translate';
import { withUnit } from '../../../ui/fields/number';
import { columnCount, layOutReadings, widthInTwoLines } from './readingGrid';
import { readingsOf } from './readings';

beforeAll(() => setTexts('en', {}));

const message = 'network.gsm.last_message';
const degrees = { key: 'degrees', en: '°C' };

/** The text of an object's only metric, such as "21.0°C", or "(none)" for a placeholder. */
function shown(metric: JsonMap, json: JsonMap = {}): string | undefined {
  const { object } = openTestObject({ metrics: [{ path: 'at', caption: 'one', ...metric }] }, json);
  const [reading] = readingsOf(object).single;
  if (!reading) return undefined;
  const amounts = 'text' in reading.value ? [reading.value] : reading.value;
  return amounts.map(({ text, unit, isMissing }) => (isMissing ? `(${text})` : withUnit(text, unit))).join(' to ');
}

test.each<[string, JsonMap, JsonMap, string | undefined]>([
  ['a number with its decimals and unit', { precision: 1, unit: degrees }, { at: 21 }, '21.0°C'],
  ['a number as it is', {}, { at: 21.25 }, '21.25'],
  ['a sum', { addPath: 'more' }, { at: 2, more: 3 }, '5'],
  ['a text without the signs of HTML', { text: true }, { at: '&quot;Hall&quot; &#38; more' }, '"Hall" & more'],
  ['no text that is only dashes', { text: true }, { at: '---' }, '—'],
  ['the placeholder of a missing value', { missing: { key: 'none', en: 'none' } }, { at: null }, '(none)'],
  ['nothing, if a missing value hides the metric', { hideOnNull: true }, { at: null }, undefined],
  ['a range', { maxPath: 'to', precision: 0 }, { at: 5 }, '5 to —'],
  ['the label of a value', { labels: [{ value: 1, label: { key: 'on', en: 'On' } }] }, { at: true }, 'On'],
  [
    'no signal bars of an offline controller',
    { path: 'network.wifi.level.bars' },
    offline({ wifi: { level: { bars: 3 } } }),
    '0',
  ],
  [
    'a message of the GSM module',
    { path: message, text: true },
    { network: { gsm: { last_message: 'Hi', state: 0 } } },
    'Hi',
  ],
  [
    'no message of a faulty module',
    { path: message, text: true },
    { network: { gsm: { last_message: '—', state: 3 } } },
    undefined,
  ],
  ['a metric for objects without a cascade', { cascadeConfigured: false }, { at: 1 }, '1'],
  [
    'no such metric if there is a cascade',
    { cascadeConfigured: false },
    { at: 1, settings: { cascade: { order: [0, 2] } } },
    undefined,
  ],
])('shows %s', (_, metric, json, text) => {
  expect(shown(metric, json)).toBe(text);
});

function offline(network: JsonMap): JsonMap {
  return { state: { status: 0 }, network };
}

test('counts the children in a state, once they are known', () => {
  const metric = { path: 'ids', caption: 'one', childrenTone: 'success' };
  const { object } = openTestObject({ metrics: [metric] }, { ids: [1, 2, 3] });
  const count = () => readingsOf(object).single[0]?.value;
  expect(count()).toMatchObject({ text: '—' });
  object.relatedObjects = [7, 7, 0].map((status, at) => new CloudObject({ id: at + 1, type: 1, state: { status } }));
  expect(count()).toMatchObject({ text: '2' });
});

test('shows the target of a value, and the hint of its caption', () => {
  const aim = { targetPath: 'aim', targetCaption: { key: 'aim', en: 'aim {value}' }, unit: degrees };
  const hint = { path: 'why', equals: '2', caption: { key: 'why', en: 'Why' } };
  const metrics: JsonMap[] = [
    { path: 'at', caption: 'one', ...aim },
    { path: 'mode', caption: 'one', labels: [{ value: 2, label: { key: 'eco', en: 'Eco' } }], hint },
  ];
  const { object } = openTestObject({ metrics }, { at: 40, aim: 45, mode: 2, why: 2 });
  expect(readingsOf(object).single).toMatchObject([{ target: 'aim 45 °C' }, { hint: 'Why: Eco' }]);
});

test('lists several values under one caption', () => {
  const metric = { path: 'zones', caption: 'one', precision: 1, unit: degrees };
  const { object } = openTestObject({ metrics: [metric] }, { zones: { Hall: 21, Attic: { sensor: 3 } } });
  expect(readingsOf(object).lists).toMatchObject([
    {
      entries: [
        { label: 'Hall', text: '21.0°C' },
        { label: 'Attic', details: 'sensor: 3' },
      ],
    },
  ]);
});

test.each([
  [360, 3],
  [200, 2],
  [170, 1],
  [0, 1],
])('a width of %d has room for %d columns', (width, columns) => {
  expect(columnCount(width)).toBe(columns);
});

test('readings fill their rows, the wide ones in several columns', () => {
  const spans = (widths: number[]) => {
    const readings = widths.map((neededWidth) => ({ neededWidth }));
    return layOutReadings(readings, 360).map((row) => row.map(({ span }) => span));
  };
  expect(spans([80, 80])).toEqual([[1, 1]]);
  expect(spans([80, 80, 80, 80])).toEqual([[1, 1, 1], [1]]);
  expect(spans([200, 200, 80])).toEqual([[1], [2, 1]]);
  expect(spans([130, 130])).toEqual([[1, 1]]);
  expect(widthInTwoLines('one three five', (text) => text.length)).toBe(9);
});
