/*
 * Tests how chart definitions become presets and how presets adapt to an object. Each test puts
 * small type entries into a document, parses it with the real parser and asks the catalog for a
 * view, so the parsing of the catalog is covered too. The filter tests replace the object's
 * settings with simple callbacks.
 */
import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { filterGraph, type GraphPreset, pageGraph, tileGraph, withOwnUnits } from './graphs';
import { parseCatalog } from './parseCatalog';
import { smallDocument, smallType } from './smallDocument';

/**
 * The same id as the text '0x1001001' in the entries, and the two must change together.
 */
const type = 0x1001001;
const read = (graph: JsonMap, more: JsonMap = {}) =>
  parseCatalog(JSON.stringify(smallDocument([smallType('0x1001001', { graph }, more)])));
const colors = (preset?: GraphPreset) =>
  [...preset!.series.values()].map((line) => (line.kind === 'line' ? line.color : 'band'));

test('chooses the colour of a line without one by its position', () => {
  const series = (...lines: JsonMap[]) => ({ series: lines });
  const preset = read({
    panels: [
      series({ line: 1 }, { line: 2 }, { line: 3, color: 'brown' }),
      series({ line: 4 }, { line: 5, setpoint: true }, { line: 6, color: 'black' }),
    ],
  }).view(type, tileGraph);
  expect(colors(preset)).toEqual(['#0072B0', '#2F80D1', '#A0663C', '#8B5CF6', '#F08C00', '#182029']);
  expect(preset?.series.get(6)).toMatchObject({ darkColor: '#E5ECF1' });
});

test('a type without a chart shows the states of its sparklines', () => {
  const state = (line: number) => ({ preset: line, size: 1, sparkline: { kind: 'status', line, windowMinutes: 60 } });
  const entry = smallType('0x1001001', {}, { widgetPresets: [state(3), state(5), state(3)] });
  const catalog = parseCatalog(JSON.stringify(smallDocument([entry, smallType('0x1001002')])));
  // The presets name 3, 5 and 3 again; the repeated line is listed once, at its first place.
  expect(catalog.view(type, pageGraph)?.order).toEqual([3, 5]);
  expect(catalog.view(0x1001002, pageGraph)).toBeUndefined();
});

test('omits lines that do not apply to an object, and uses its units', () => {
  const preset = read({
    bands: [{ line: 1, caption: 'one', sensor: 'settings.sensor' }],
    panels: [
      { unitPath: 'unit', unit: 'one', series: [{ line: 2 }, { line: 3, visibleWhen: 'has' }] },
      { series: [{ line: 4, visibleWhen: 'has' }] },
    ],
  }).view(type, tileGraph)!;
  const filtered = filterGraph(
    preset,
    (conditions) => !conditions.length,
    () => false,
  );
  expect([filtered.order, [...filtered.axes.keys()]]).toEqual([[2], ['panel0']]);
  const unitOf = (value: string) => withOwnUnits(preset, () => value).axes.get('panel0')?.unit;
  // An empty unit of the object does not count, so the translated one from the catalog stays.
  expect([unitOf('bar'), unitOf('')]).toEqual(['bar', 'one по-русски']);
});

test('reads the newer format, with its rules', () => {
  const line = { line: 2, color: { light: '#111111', dark: '#eeeeee' }, style: 'dashed' };
  const graphView = {
    bands: [{ line: 1, caption: { key: 'new', ru: 'новое' }, shownWhen: { sensor: 'settings.sensor' } }],
    panels: [{ scale: { max: 60 }, lines: [line] }],
  };
  // The entry has both formats, which shows that graphView takes precedence on the page.
  const catalog = read({ panels: [] }, { graphView });
  const preset = catalog.view(type, pageGraph)!;
  expect(preset.series.get(2)).toMatchObject({ darkColor: '#eeeeee', colorKey: 'view', isDashed: true });
  expect([preset.axes.get('band0')?.caption, preset.axes.get('panel0')?.max]).toEqual(['новое', 60]);
  const shown = (isConfigured: boolean) =>
    filterGraph(
      preset,
      () => true,
      () => isConfigured,
    ).order;
  expect([shown(true), shown(false)]).toEqual([[1, 2], [2]]);
});
