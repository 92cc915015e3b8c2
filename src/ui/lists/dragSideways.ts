import type { PointerEvent } from 'react';

const minDistance = 5;

/** An `onPointerDownCapture` that lets a mouse drag an element which scrolls sideways, as a finger can. */
export function dragSideways({
  currentTarget: strip,
  pointerType,
  button,
  clientX,
  pointerId,
}: PointerEvent<HTMLElement>) {
  if (pointerType !== 'mouse' || button !== 0) return;
  const start = strip.scrollLeft;
  const drag = (event: globalThis.PointerEvent) => {
    const distance = clientX - event.clientX;
    if (!strip.hasPointerCapture(pointerId)) {
      const isTaken = (event.target as Element).hasPointerCapture(pointerId);
      if (isTaken || Math.abs(distance) < minDistance) return;
      // Buttons under the mouse get no further events from here on, and scroll snapping is off.
      strip.setPointerCapture(pointerId);
      strip.style.scrollSnapType = 'none';
    }
    strip.scrollLeft = start + distance;
  };
  const end = () => {
    removeEventListener('pointermove', drag);
    strip.style.scrollSnapType = '';
  };
  addEventListener('pointermove', drag);
  for (const name of ['pointerup', 'pointercancel'] as const) addEventListener(name, end, { once: true });
}
