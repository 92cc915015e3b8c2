import { expect, test } from 'vitest';
import type { GraphSeries } from '../../core/catalog/graphs';
import type { CloudObject } from '../../core/objects/cloudObject';
import { chartLines, type ChosenLine } from './boardLines';

const plain = { axis: '', conditions: [], kind: 'line', color: '', isCorridor: false, isStepped: false } as const;
const value = (name: string, caption: string, unit: string, precision: number): ChosenLine => ({
  object: { name } as CloudObject,
  line: 7,
  caption,
  unit,
  precision,
  series: { ...plain, caption, isDashed: false } as GraphSeries,
});

test('values with the same unit share an axis, which has the decimals of the most precise one', () => {
  const lines = [
    value('Hall', 'Air', '°C', 1),
    value('Hall', 'Floor', '°C', 2),
    value('Boiler', 'Pressure', 'bar', 1),
    value('', 'Water', '°C', 0),
  ];
  const { axes, series } = chartLines(lines).graph;
  expect([...axes.values()].map(({ unit, precision }) => [unit, precision])).toEqual([
    ['°C', 2],
    ['bar', 1],
  ]);
  expect([...series.values()].map(({ caption, axis }) => `${caption} on ${axis}`)).toEqual([
    'Hall · Air, °C on unit0',
    'Hall · Floor, °C on unit0',
    'Boiler · Pressure, bar on unit1',
    'Water, °C on unit0',
  ]);
});
