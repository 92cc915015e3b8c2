import { expect, test } from 'vitest';
import { draw, step } from '../navigation/testStage';
import { PullToRefresh } from './PullToRefresh';

test('refreshes after a long pull down from the top only', async () => {
  let refreshCount = 0;
  const pulls: number[] = [];
  await draw(
    <div id="scroller">
      <PullToRefresh onRefresh={async () => void refreshCount++} onPull={(distance) => pulls.push(distance)}>
        <p>content</p>
      </PullToRefresh>
    </div>,
  );
  const scroller = document.getElementById('scroller')!;
  let cancelCount = 0;
  scroller.addEventListener('pointercancel', () => cancelCount++);
  const touch = (type: string, ...places: [number, number][]) => {
    const event = new Event(type, { bubbles: true, cancelable: true });
    const touches = places.map(([x, y]) => ({ clientX: x, clientY: y }));
    scroller.querySelector('p')!.dispatchEvent(Object.assign(event, { touches }));
    return event.defaultPrevented;
  };
  const pull = async (down: number, aside = 0) => {
    let isHeld = false;
    await step(() => {
      touch('touchstart', [100, 200]);
      isHeld = touch('touchmove', [100 + aside, 200 + down]);
      touch('touchend');
    });
    return [isHeld, refreshCount];
  };
  expect(await pull(-50)).toEqual([false, 0]);
  expect(await pull(30, 270)).toEqual([false, 0]);
  expect([cancelCount, pulls]).toEqual([0, []]);
  expect(await pull(60)).toEqual([true, 0]);
  // The element under the finger is no longer pressed.
  expect([cancelCount, pulls]).toEqual([1, [60, 0]]);
  expect(await pull(120)).toEqual([true, 1]);
  scroller.scrollTop = 10;
  expect(await pull(120)).toEqual([false, 1]);
});
