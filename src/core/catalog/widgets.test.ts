import { expect, test } from 'vitest';
import type { JsonMap } from '../json/json';
import { parseCatalog } from './parseCatalog';
import { smallDocument, smallType } from './smallDocument';

const parse = (...types: JsonMap[]) => parseCatalog(JSON.stringify(smallDocument(types)));
const tile = (kind: string, more: JsonMap = {}) => ({ widget: { kind, ...more } });
const preset = (id: number, more: JsonMap = {}) => ({ preset: id, size: 1, ...more });
const presets = (...widgetPresets: JsonMap[]) => ({ widgetPresets });

test('a type has a tile when its kind is known and a preset can be chosen', () => {
  const catalog = parse(
    smallType('0x1001001', tile('discrete', { extended: true }), presets(preset(1))),
    smallType('0x1002001', tile('Boiler'), presets(preset(1))),
    smallType('0x1003001', tile('relay'), presets(preset(1, { hidden: true }))),
    smallType('0x1004001', tile('boiler'), presets(preset(1), preset(10, { hidden: true }))),
    smallType('0x1005001', tile('boiler'), presets(preset(10))),
  );
  const widgets = [0x1001001, 0x1002001, 0x1003001, 0x1004001, 0x1005001].map((type) => catalog.widgetOf(type));
  expect(widgets.map((widget) => widget?.kind)).toEqual(['pressure', undefined, undefined, 'boiler', 'boiler']);
  expect(widgets.map((widget) => widget?.hiddenPresets.map(({ id }) => id))).toEqual([
    [],
    undefined,
    undefined,
    [10, 10],
    [],
  ]);
  expect(widgets[0]).toMatchObject({ phases: 3, hasRing: false });
});

test('keeps a sparkline only for a line of the right kind', () => {
  const sparkline = (kind: string, line: number) => ({ sparkline: { kind, line, windowMinutes: 60 } });
  const graph = { bands: [{ line: 1, caption: 'one' }], panels: [{ series: [{ line: 2 }] }] };
  const lines = [preset(1, sparkline('status', 1)), preset(2, sparkline('line', 2)), preset(3, sparkline('status', 2))];
  const catalog = parse(smallType('0x1001001', { graph, ...tile('analog') }, presets(...lines)));
  expect(catalog.widgetOf(0x1001001)!.presets.map((shown) => shown.sparkline?.kind)).toEqual([
    'status',
    'line',
    undefined,
  ]);
});

test('types without a tile use that of another type', () => {
  const legacy = (base: string) => ({ legacy: { base } });
  const catalog = parse(
    smallType('0x1001001', tile('relay'), presets(preset(1))),
    smallType('0x1001002', tile('relay'), presets(preset(2))),
    smallType('0x1001003', {}, legacy('0x1001002')),
    smallType('0x1001004', {}, legacy('1001003')),
    smallType('0x1002001', {}, legacy('0x1002002')),
    smallType('0x1002002', {}, legacy('0x1002001')),
    smallType('0x1003001', tile('relay'), presets(preset(1))),
    smallType('0x1003002', tile('analog'), presets(preset(1))),
  );
  const choice = (type: number) => catalog.widgetOf(type)?.presets[0]?.id;
  expect([0x1001004, 0x1001fff, 0x1002001, 0x1003fff].map(choice)).toEqual([2, 2, undefined, undefined]);
});
