import { expect, test } from 'vitest';
import { act } from 'react';
import { setTexts } from '../../core/texts/translate';
import { texts } from '../../ui/navigation/testStage';
import { showTile } from './testTile';

test('the tile of an installation sums up its modules and follows them', async () => {
  setTexts('en', {});
  const flags = { blocked: true };
  const cascade = { id: 4, type: 0x1028004, name: 'FM458', state: { status: 7 } };
  const boilers = { active: 0, available: 3, items: { 1: { flags: {} }, 2: { flags }, 3: { flags } } };
  const { object } = await showTile(0x1029001, 2, { 'dashboard.children': [{ ...cascade, dashboard: { boilers } }] });
  expect(texts('[data-testid="tile.status"]')).toEqual(['FM458 — Boilers 2, 3 have faults']);
  await act(async () => object.patch([{ jsonpath: '$.state.status', operation: 'update', value: 0 }]));
  expect(texts('[data-testid="tile.status"]')).toEqual(['No connection']);
});
