import { expect, test } from 'vitest';
import type { Port } from '../../../../controls/hardware/ports';
import { layOutScheme } from './schemeLayout';

const ports = (...places: [x: number, y: number, type?: number][]) =>
  places.map(([x, y, type = 1], at): Port => ({ id: `${at}`, label: '', type, address: 0, side: 'front', x, y }));

test('ports stand in the middle, as large as there is room, above buttons of equal distance', () => {
  const { scale, left, top, places } = layOutScheme(ports([400, 400], [100, 400], [300, 400], [200, 400]), 200);
  expect(scale).toBeCloseTo(172 / 300);
  expect(places.map(({ x }) => Math.round(x))).toEqual([14, 71, 129, 186]);
  expect(places.map(({ button }) => button + 23)).toEqual([25, 75, 125, 175]);
  expect([left, top].map(Math.round)).toEqual([-43, -101]);
});

test('one port is not blown up, and those at the upper edge stay in sight', () => {
  expect(layOutScheme(ports([500, 300]), 300)).toMatchObject({ scale: 0.6, places: [{ x: 150, y: 128 }] });
  expect(layOutScheme(ports([500, 12, 10]), 300).places[0]).toMatchObject({ y: 24, path: 'M150 24H276V160L150 173' });
});
