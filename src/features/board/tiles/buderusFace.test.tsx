import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { CloudObject } from '../../../core/objects/cloudObject';
import { setTexts } from '../../../core/texts/translate';
import { texts } from '../../../ui/navigation/testStage';
import { showTile } from './testTile';

beforeEach(() => setTexts('en', {}));

const block = 0x1029001;
const [cascade, hotWater] = [0x1028004, 0x1028003];
const update = (object: CloudObject, path: string, value: number) =>
  act(async () => object.patch([{ jsonpath: `$.${path}`, operation: 'update', value }]));

test('the tile of an installation shows the faults of its modules, unless it is offline itself', async () => {
  const flags = { blocked: true };
  const boilers = { active: 0, available: 3, items: { 1: { flags: {} }, 2: { flags }, 3: { flags } } };
  const module = { id: 4, type: cascade, name: 'FM458', state: { status: 7 }, dashboard: { boilers } };
  const { object } = await showTile(block, 2, { 'dashboard.children': [module] });
  expect(texts('[data-testid="tile.status"]')).toEqual(['FM458 — Boilers 2, 3 have faults']);
  await update(object, 'state.status', 0);
  expect(texts('[data-testid="tile.status"]')).toEqual(['No connection']);
});

test('the tile of an installation is drawn once for each event of a module', async () => {
  const onRender = vi.fn();
  const { object } = await showTile(block, 2, { 'dashboard.children': [4] }, onRender);
  const water = new CloudObject({ id: 4, type: hotWater, name: 'Water', state: { status: 7 }, dashboard: { dhw: {} } });
  await act(async () => {
    object.relatedObjects = [object, water];
    object.reportChange();
  });
  onRender.mockClear();
  for (const value of [51, 52, 53]) await update(water, 'dashboard.dhw.actual', value);
  expect([onRender.mock.calls.length, texts('[data-testid="tile.readings.area"]')]).toEqual([
    3,
    [expect.stringContaining('53.0°')],
  ]);
});
