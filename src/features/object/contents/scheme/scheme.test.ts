import { beforeAll, expect, test } from 'vitest';
import type { JsonMap } from '../../../../core/json/json';
import { CloudObject } from '../../../../core/objects/cloudObject';
import { loadTexts } from '../../../../core/texts/translate';
import { memoryPlatform } from '../../../../platform/memoryPlatform';
import { layOutScheme } from './layout';
import { buildSchemeModel } from './model';
import { OpenCircuits } from './openCircuits';
import { explainSource } from './requests';

beforeAll(() => loadTexts('en', memoryPlatform().readAsset));

const boiler = (id: number, more: JsonMap = {}) =>
  new CloudObject({ id, type: 0x2007001, name: `Boiler ${id}`, ...more });
const circuit = (id: number, request: JsonMap, out = 0) =>
  new CloudObject({
    id,
    type: 0x2009001,
    name: `Circuit ${id}`,
    settings: { heat_request: { enabled: true, source_id: 0, ...request } },
    dashboard: { heat_request: { out } },
  });
const programme = (order: number[], enabled = true) =>
  new CloudObject({ id: 1, type: 0x2006001, dashboard: { cascade: { order } }, settings: { cascade: { enabled } } });

test('a cascade of three boilers is centred above its four circuits', () => {
  const asking = [20, 21, 22, 23].map((id) => circuit(id, { source_cascade: true }, 50));
  const model = buildSchemeModel(programme([10, 11, 12]), [...asking, boiler(10), boiler(11), boiler(12)]);
  const { width, height, nodes, edges } = layOutScheme(model, 'canvas', true);
  expect([width, height]).toEqual([1072, 462]);
  expect(nodes.map(({ x }) => x)).toEqual([170, 430, 690, 40, 300, 560, 820]);
  expect(edges.every(({ x1, x2, isServed }) => x1 === x2 && isServed)).toBe(true);
  const tiles = layOutScheme(model, 'tiles', false);
  expect([tiles.width, tiles.height]).toEqual([984, 376]);
  expect(tiles.nodes[0]!.y).toBeGreaterThan(tiles.nodes[3]!.y);
});

test('the source that a circuit names has priority over the cascade; cycles and unknown sources break nothing', () => {
  const asking = [
    circuit(20, { source_id: 30, source_cascade: true }, 45),
    circuit(21, { source_id: 30 }, 60),
    circuit(22, { source_id: 99 }, 60),
    circuit(23, { source_id: 24 }),
    circuit(24, { source_id: 23 }),
    circuit(25, { source_id: 25 }),
    circuit(26, { source_id: '30' }, 60),
  ];
  const model = buildSchemeModel(programme([10], false), [...asking, boiler(10), boiler(30)]);
  expect(model.links.map(({ receiverId, sourceId, isServed }) => [receiverId, sourceId, isServed])).toEqual([
    [20, 30, true],
    [21, 30, true],
    [23, 24, false],
    [24, 23, false],
  ]);
  for (const look of ['canvas', 'flow', 'tiles', 'icons'] as const) {
    const { nodes, buses } = layOutScheme(model, look, true);
    expect(nodes.map(({ id }) => id).sort()).toEqual([10, 20, 21, 22, 23, 24, 25, 26, 30]);
    expect(buses.map(({ sourceId, requestValue }) => [sourceId, requestValue])).toEqual(
      look === 'tiles' || look === 'icons' ? [[30, 60]] : [],
    );
  }
});

test('the highest request is explained by the limits of its source, or by the boilers that are too weak', () => {
  const limits = (min: number, max: number) => ({ settings: { coolant: { min, max } } });
  const all = [
    boiler(10, limits(20, 50)),
    boiler(11, limits(20, 80)),
    boiler(30, limits(30, 60)),
    circuit(20, { source_id: 30 }, 70),
    circuit(21, { source_cascade: true }, 55),
    circuit(22, { source_cascade: true }, 55),
  ];
  const find = (id: number) => all.find((one) => one.id === id);
  const model = buildSchemeModel(programme([10, 11]), all);
  const single = explainSource(model, find, 30);
  expect(single.value).toBe('60°');
  expect(single.explanation).toMatch(/, limited to the circuit maximum 30°…60°$/);
  const cascade = explainSource(model, find, 11);
  expect([cascade.value, cascade.boilers.map(({ isTooWeak }) => isTooWeak)]).toEqual(['55°', [true, false]]);
  expect(cascade.warning).toMatch(/^Boiler 10 will not reach 55°/);
  const refusing = explainSource(buildSchemeModel(programme([10, 11], false), all), find, 10);
  expect(refusing.explanation).toMatch(/^“Cascade working” is off/);
});

test('each circuit is open while it belongs to the programme and the scheme is shown', () => {
  const heating = new CloudObject({ id: 1, type: 0x2006001, dashboard: { children: [20, 21, 99] } });
  heating.relatedObjects = [heating, circuit(20, {}), circuit(21, {})];
  const open = new Set<number>();
  const circuits = new OpenCircuits(heating, {
    copyObject: ({ ownJson }) => new CloudObject({ ...ownJson }),
    openObject: ({ id }) => open.add(id),
    closeObject: ({ id }) => open.delete(id),
  });
  circuits.open();
  expect([...open]).toEqual([20, 21]);
  heating.ownJson.dashboard = { children: [21] };
  heating.reportChange();
  expect([...open]).toEqual([21]);
  circuits.close();
  expect([...open]).toEqual([]);
});
