import { expect, test } from 'vitest';
import type { Port } from '../../../../controls/hardware/ports';
import { layOutScheme } from './schemeLayout';

const ports = (...places: [x: number, y: number, type?: number][]) =>
  places.map(([x, y, type = 1], at): Port => ({ id: `${at}`, label: '', type, address: 0, side: 'front', x, y }));

test('ports are centred and scaled to the available width, above evenly spaced buttons', () => {
  const { scale, left, top, places } = layOutScheme(ports([400, 400], [100, 400], [300, 400], [200, 400]), 200);
  expect(scale).toBeCloseTo(172 / 300);
  expect(places.map(({ x }) => Math.round(x))).toEqual([14, 71, 129, 186]);
  expect(places.map(({ button }) => button + 23)).toEqual([25, 75, 125, 175]);
  expect([left, top].map(Math.round)).toEqual([-43, -101]);
});

test('a single port is not enlarged, and ports at the upper edge stay visible', () => {
  expect(layOutScheme(ports([500, 300]), 300)).toMatchObject({ scale: 0.6, places: [{ x: 150, y: 128 }] });
  expect(layOutScheme(ports([500, 12, 10]), 300).places[0]).toMatchObject({ y: 24, path: 'M150 24H276V160L150 173' });
});
