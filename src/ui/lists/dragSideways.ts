import type { PointerEvent } from 'react';

const enough = 5;

/** For `onPointerDownCapture` of what scrolls sideways: a mouse draws it, as a finger does by itself. */
export function dragSideways({
  currentTarget: box,
  pointerType,
  button,
  clientX,
  pointerId,
}: PointerEvent<HTMLElement>) {
  if (pointerType !== 'mouse' || button !== 0) return;
  const start = box.scrollLeft;
  const drag = (event: globalThis.PointerEvent) => {
    const way = clientX - event.clientX;
    if (!box.hasPointerCapture(pointerId)) {
      const isTaken = (event.target as Element).hasPointerCapture(pointerId);
      if (isTaken || Math.abs(way) < enough) return;
      // From here on the buttons under the mouse hear nothing more of it, and it rests at no snapping point.
      box.setPointerCapture(pointerId);
      box.style.scrollSnapType = 'none';
    }
    box.scrollLeft = start + way;
  };
  const end = () => {
    removeEventListener('pointermove', drag);
    box.style.scrollSnapType = '';
  };
  addEventListener('pointermove', drag);
  for (const name of ['pointerup', 'pointercancel'] as const) addEventListener(name, end, { once: true });
}
