import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { followGestures } from './plotGestures';
import type { TimeRange } from './scales';

/** A plot of 100 pixels that shows the moments from 0 to 1000. */
function startGestures() {
  const area = document.body.appendChild(document.createElement('div'));
  const cursorMoves: [x: number, isTap: boolean][] = [];
  const plot = {
    range: { from: 0, to: 1000 },
    width: 100,
    left: 10,
    show: (range: TimeRange) => void (plot.range = range),
    moveCursor: (x: number, isTap: boolean) => void cursorMoves.push([x, isTap]),
  };
  const end = followGestures(area, plot);
  const touch = (type: string, place: number, pointerId = 1, y = 0) =>
    area.dispatchEvent(
      new PointerEvent(`pointer${type}`, { pointerId, button: 0, clientX: 10 + place, clientY: y, bubbles: true }),
    );
  return { area, plot, cursorMoves, touch, end };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a tap sets the cursor, a horizontal drag moves the plot', () => {
  const { plot, cursorMoves, touch } = startGestures();
  touch('down', 50);
  touch('move', 62);
  touch('up', 62);
  expect(cursorMoves).toEqual([[62, true]]);

  touch('down', 50);
  touch('move', 70);
  touch('move', 90);
  touch('up', 90);
  expect(plot.range).toEqual({ from: -200, to: 800 });

  // The browser has taken over the touch to scroll the page.
  touch('down', 50);
  touch('move', 51, 1, 40);
  touch('cancel', 51, 1, 40);
  expect(cursorMoves).toHaveLength(1);
  expect(plot.range.from).toBe(-200);
});

test('each of two fingers keeps its moment, and the remaining one goes on moving the plot', () => {
  const { plot, touch } = startGestures();
  touch('down', 40, 1);
  touch('down', 60, 2);
  touch('move', 20, 1);
  touch('move', 80, 2);
  const round = ({ from, to }: TimeRange) => [from, to].map(Math.round);
  expect(round(plot.range)).toEqual([333, 667]);
  touch('up', 80, 2);
  touch('move', 50, 1);
  expect(round(plot.range)).toEqual([233, 567]);
});

test('after a long press the finger moves the cursor and does not scroll the page', () => {
  const { area, plot, cursorMoves, touch, end } = startGestures();
  const scroll = () => !area.dispatchEvent(new Event('touchmove', { cancelable: true }));
  touch('down', 50);
  expect(scroll()).toBe(false);
  vi.advanceTimersByTime(500);
  touch('move', 80, 1, 60);
  expect(scroll()).toBe(true);
  touch('up', 80, 1, 60);
  expect(cursorMoves).toEqual([
    [50, false],
    [80, false],
  ]);
  expect(plot.range.from).toBe(0);
  end();
  touch('down', 50);
  touch('up', 50);
  expect(cursorMoves).toHaveLength(2);
});
