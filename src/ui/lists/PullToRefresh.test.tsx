import { expect, test } from 'vitest';
import { draw, step } from '../navigation/testStage';
import { PullToRefresh } from './PullToRefresh';

test('refreshes after a long pull from the top only', async () => {
  let count = 0;
  await draw(
    <div id="scroller">
      <PullToRefresh onRefresh={async () => void count++}>
        <p>content</p>
      </PullToRefresh>
    </div>,
  );
  const scroller = document.getElementById('scroller')!;
  const touch = (type: string, ...heights: number[]) => {
    const event = new Event(type, { bubbles: true, cancelable: true });
    scroller.querySelector('p')!.dispatchEvent(Object.assign(event, { touches: heights.map((y) => ({ clientY: y })) }));
    return event.defaultPrevented;
  };
  const pull = async (way: number) => {
    let isHeld = false;
    await step(() => {
      touch('touchstart', 200);
      isHeld = touch('touchmove', 200 + way);
      touch('touchend');
    });
    return [isHeld, count];
  };
  expect(await pull(-50)).toEqual([false, 0]);
  expect(await pull(60)).toEqual([true, 0]);
  expect(await pull(120)).toEqual([true, 1]);
  scroller.scrollTop = 10;
  expect(await pull(120)).toEqual([false, 1]);
});
