import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { draw, step } from '../../../ui/navigation/testStage';
import { Plan, type PlanItem, type PlanProps } from './Plan';
import { PlanView } from './planView';

async function open(selectedKey?: string) {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  Object.assign(HTMLElement.prototype, { setPointerCapture() {} });
  const view = new PlanView();
  const size = { width: 800, height: 600 };
  view.fit({ width: 400, height: 400 }, size);
  view.set(2, -300, -300);
  const onMove = vi.fn<NonNullable<PlanProps['onMove']>>();
  const onResize = vi.fn<NonNullable<PlanProps['onResize']>>();
  const onSelect = vi.fn<PlanProps['onSelect']>();
  const items = [
    { key: 'a', x: 200, y: 200, size: { width: 100, height: 50 }, view: <button data-resizes>A</button> },
    { key: 'b', x: Number.NaN, y: 300, view: <button>B</button> },
    { key: 'edge', x: 900, y: 300, view: <button>C</button> },
  ];
  let show = (_items: PlanItem[]) => {};
  const Shown = () => {
    const [shown, setShown] = useState<PlanItem[]>(items);
    show = setShown;
    return <Plan {...{ view, size, items: shown, selectedKey, onMove, onResize, onSelect }} />;
  };
  await draw(<Shown />);
  const item = (key: string) => document.querySelector<HTMLElement>(`[data-item="${key}"]`)!;
  const point = (target: Element, type: string, clientX = 0, clientY = 0) =>
    step(() => target.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1, clientX, clientY })));
  const drag = async (target: Element, end = 'pointerup', across = 40) => {
    await point(target, 'pointerdown', 100, 100);
    await point(target, 'pointermove', 120, 130);
    await point(target, 'pointermove', 100 + across, 160);
    await point(target, end, 100 + across, 160);
  };
  /** An update from the cloud. */
  const moveElsewhere = (key: string, x: number) =>
    step(() => show(items.map((known) => (known.key === key ? { ...known, x } : known))));
  return { view, item, point, drag, moveElsewhere, onMove, onResize, onSelect };
}

test('only the selected item can be dragged, at any zoom', async () => {
  const { view, item, drag, onMove, onSelect } = await open('b');
  await drag(item('a').firstElementChild!);
  expect([view.x, view.y, onMove.mock.calls]).toEqual([-260, -240, []]);
  await drag(item('b').firstElementChild!);
  expect([view.x, onMove.mock.calls]).toEqual([-260, [['b', { x: 20, y: 330 }]]]);
  await drag(item('b'), 'pointercancel');
  expect([onMove.mock.calls.length, item('b').style.transform]).toEqual([1, 'translate(0px, 600px)']);
  // A drag ends with a click event, which isn't a tap.
  await step(() => item('a').dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })));
  expect(onSelect).not.toHaveBeenCalled();
  await step(() => item('a').dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 })));
  expect(onSelect.mock.calls).toEqual([['a']]);
});

test('a dragged item stays under the finger when the cloud updates the plan', async () => {
  const { item, point, moveElsewhere, onMove } = await open('b');
  await point(item('b'), 'pointerdown', 100, 100);
  await point(item('b'), 'pointermove', 140, 160);
  await moveElsewhere('b', 500);
  expect(item('b').style.transform).toBe('translate(40px, 660px)');
  await point(item('b'), 'pointerup', 140, 160);
  expect(onMove.mock.calls).toEqual([['b', { x: 20, y: 330 }]]);
});

test('after a cancelled drag, an item is where the cloud has moved it meanwhile', async () => {
  const { item, point, moveElsewhere } = await open('b');
  await point(item('b'), 'pointerdown', 100, 100);
  await point(item('b'), 'pointermove', 140, 160);
  await moveElsewhere('b', 500);
  await point(item('b'), 'pointercancel', 140, 160);
  expect(item('b').style.transform).toBe('translate(1000px, 600px)');
});

test('an item outside the plan only moves along the axes of the drag', async () => {
  const { item, drag, onMove } = await open('edge');
  await drag(item('edge'), 'pointerup', 3);
  expect(onMove.mock.calls).toEqual([['edge', { x: 900, y: 330 }]]);
  await drag(item('edge'), 'pointerup', -200);
  expect(onMove.mock.lastCall).toEqual(['edge', { x: 700, y: 330 }]);
});

test('a marked part of an item changes its size', async () => {
  const { item, drag, onMove, onResize } = await open('a');
  await drag(item('a').firstElementChild!);
  expect([onMove.mock.calls, onResize.mock.calls]).toEqual([[], [['a', { width: 120, height: 80 }]]]);
});
