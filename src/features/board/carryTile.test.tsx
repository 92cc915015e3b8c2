import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { carryTile } from './carryTile';
import type { TileDrag } from './tileDrag';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** An element of 400 × 800 pixels, faked since the test's DOM has no layout. */
function element(): HTMLElement {
  const box = { left: 0, top: 0, right: 400, bottom: 800, width: 400, height: 800 };
  return Object.assign(document.createElement('div'), {
    getBoundingClientRect: () => box,
    setPointerCapture() {},
    scrollBy: vi.fn(),
  });
}

const pointer = (type: string, clientX: number, clientY: number) =>
  Object.assign(new Event(type), { pointerId: 1, clientX, clientY }) as unknown as PointerEvent;

test('the board starts to scroll once a tile has rested at its edge for 0.3 s, and stops when the tile leaves the edge', () => {
  const [tile, grid, scroller] = [element(), element(), element()];
  const drag = { draggedId: 1, moveTo() {}, clearPreview() {}, drop() {}, end() {} } as unknown as TileDrag;
  const cell = () => ({ width: 100, height: 100 });
  carryTile(pointer('pointerdown', 200, 400), { drag, tile, grid, scroller, cell: cell as never });
  const steps = () => vi.mocked(scroller.scrollBy).mock.calls.length;
  grid.dispatchEvent(pointer('pointermove', 200, 790));
  vi.advanceTimersByTime(299);
  expect(steps()).toBe(0);
  vi.advanceTimersByTime(1);
  expect(scroller.scrollBy).toHaveBeenCalledWith({ left: 0, top: 100, behavior: 'smooth' });
  vi.advanceTimersByTime(480);
  expect(steps()).toBe(2);
  grid.dispatchEvent(pointer('pointermove', 200, 400));
  vi.advanceTimersByTime(1000);
  expect(steps()).toBe(2);
});
