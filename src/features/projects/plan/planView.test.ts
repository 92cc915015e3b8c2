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

test('a plan opens filling the screen, but with its whole height if it is wide, and with all its items', () => {
  expect(stateOf(open())).toEqual([1.33, -333.33, 0]);
  const wideScreen = { width: 800, height: 300 };
  const [whole, filling] = [new PlanView(true), new PlanView(false, true)];
  whole.fit(wideScreen, plan, [{ x: 300, y: 500 }]);
  filling.fit(wideScreen, plan);
  expect([whole, filling].map(stateOf)).toEqual([
    [0.5, 200, 0],
    [1, 0, -150],
  ]);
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
  // In the old cabinet icons stand above their places.
  const loose = new PlanView(true);
  const places = [
    { x: 100, y: 300 },
    { x: 500, y: 800 },
  ];
  loose.fit(wideScreen, { width: 600, height: 1080 }, places, { width: 48, height: 58 });
  const [top, bottom] = places.map(({ y }) => loose.y + y * loose.scale - markHeight);
  expect(top! >= 0 && bottom! + 58 <= 300).toBe(true);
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

test('a plan keeps its centre when the screen turns, and doesn’t change while its page is covered', () => {
  const view = open();
  view.set(2, -600, -200);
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
  const loose = new PlanView(true);
  loose.fit(screen, plan);
  loose.set(2, -1e6, 1e6);
  expect(loose.placeWithin(far, size)).toEqual({ x: 800, y: 600 });
  expect([loose.x + 800 * 2 + markHeight, loose.y - markHeight]).toEqual([screen.width, 0]);
});
