import { expect, test } from 'vitest';
import { markHeight, PlanView } from './planView';

const screen = { width: 400, height: 800 };
const plan = { width: 800, height: 600 };
const stateOf = ({ scale, x, y }: PlanView) => [scale, x, y].map((value) => Math.round(value * 100) / 100);

function open(...fit: [items?: { x: number; y: number }[], largest?: { width: number; height: number }]) {
  const view = new PlanView();
  view.fit(screen, plan, ...fit);
  return view;
}

test('a plan opens with the height or the width of the screen, but with all its items', () => {
  expect(stateOf(open())).toEqual([1.33, -333.33, 0]);
  const items = [
    { x: 100, y: 100 },
    { x: 500, y: 300 },
  ];
  const view = open(items, { width: 48, height: 48 });
  expect(view.scale).toBe(0.8);
  for (const { x } of items) {
    const left = view.x + x * view.scale;
    expect(left >= 0 && left + 48 <= 400).toBe(true);
  }
});

test('a plan whose icons stand above their places opens with all of them whole, and else in the middle', () => {
  const openWide = (side: 'width' | 'height', ...heights: number[]) => {
    const view = new PlanView(markHeight, side);
    const icons = heights.map((y) => ({ x: 300, y }));
    view.fit({ width: 800, height: 300 }, plan, icons, { width: 48, height: 58 });
    for (const { y } of icons) {
      const top = view.y + y * view.scale - markHeight;
      expect(top >= 0 && top + 58 <= 300).toBe(true);
    }
    return stateOf(view);
  };
  expect([openWide('height', 300), openWide('width', 300)]).toEqual([
    [0.5, 200, 0],
    [1, 0, -150],
  ]);
  for (const heights of [[0], [600], [100, 500]])
    for (const side of ['width', 'height'] as const) openWide(side, ...heights);
});

test('a plan zooms up to sixteen times the screen, around the finger, and shows no margin', () => {
  const view = open();
  view.zoomBy(0.01);
  expect(stateOf(view)).toEqual([0.5, 0, 250]);
  view.zoomBy(1e6);
  expect(view.scale).toBeCloseTo((16 * 800) / 600);
  view.moveBy(1e9, -1e9);
  expect([view.x, Math.round(view.y + 600 * view.scale)]).toEqual([0, 800]);
  view.set(2, -100, -100);
  view.zoomBy(2, { x: 50, y: 60 });
  expect(stateOf(view)).toEqual([4, -250, -260]);
  view.set(Infinity, 0, 0);
  view.set(2, Number.NaN, 0);
  expect(stateOf(view)).toEqual([4, -250, -260]);
});

test('a turned screen shows a plan anew, or keeps its centre once it was moved, and a covered page changes nothing', () => {
  const view = open();
  view.fit({ width: 800, height: 300 }, plan);
  expect(stateOf(view)).toEqual([0.5, 200, 0]);
  view.zoomBy(4);
  const { middle } = view;
  view.fit({ width: 0, height: 0 }, plan);
  view.fit({ width: 800, height: 400 }, plan);
  expect([view.scale, view.middle]).toEqual([2, middle]);
});

test('an item stays on the plan as a whole, or only with its place, which can be reached all the same', () => {
  const view = open();
  view.set(2, 0, 0);
  const size = { width: 100, height: 60 };
  const far = { x: 1e6, y: 1e6 };
  expect([view.placeWithin({ x: -1, y: -1 }, size), view.placeWithin(far, size)]).toEqual([
    { x: 0, y: 0 },
    { x: 750, y: 570 },
  ]);
  const loose = new PlanView(markHeight);
  loose.fit(screen, plan);
  loose.set(2, -1e6, 1e6);
  expect(loose.placeWithin(far, size)).toEqual({ x: 800, y: 600 });
  expect([loose.x + 800 * 2 + markHeight, loose.y - markHeight]).toEqual([screen.width, 0]);
});
