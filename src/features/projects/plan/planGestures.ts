import type { PlanView, Point, Size } from './planView';

/** A press that moves less than this is a tap. In pixels. */
export const tapTolerance = 6;

/** The drag of an item. */
export interface ItemDrag {
  moveTo(x: number, y: number): void;
  end(isKept: boolean): void;
}

export interface GestureOptions {
  view: PlanView;
  /** Returns the item that a press on this element drags; without one, the press pans the plan. */
  startDrag(target: Element): ItemDrag | undefined;
}

const pinchOf = ([one, other]: readonly Point[]) => ({
  x: (one!.x + other!.x) / 2,
  y: (one!.y + other!.y) / 2,
  length: Math.hypot(one!.x - other!.x, one!.y - other!.y),
});

/** One finger pans the plan or drags an item; two fingers or the wheel zoom. Returns a function that stops this. */
export function followGestures(area: HTMLElement, { view, startDrag }: GestureOptions): () => void {
  const fingers = new Map<number, Point>();
  let pressStart: (Point & { drag?: ItemDrag }) | undefined;
  let hasMoved = false;
  const listeners = new AbortController();
  const { signal } = listeners;
  // Measured once per touch: measuring during a zoom would recalculate the styles for each finger.
  let areaRect = area.getBoundingClientRect();
  const placeOf = ({ clientX, clientY }: MouseEvent): Point => ({
    x: clientX - areaRect.left,
    y: clientY - areaRect.top,
  });

  const press = (event: PointerEvent) => {
    if (event.button > 0 || fingers.size >= 2 || (hasMoved && pressStart?.drag)) return;
    if (!fingers.size) areaRect = area.getBoundingClientRect();
    const place = placeOf(event);
    fingers.set(event.pointerId, place);
    if (fingers.size === 1) {
      hasMoved = false;
      pressStart = { ...place, drag: startDrag(event.target as Element) };
    } else {
      hasMoved = true;
      pressStart = undefined;
      for (const id of fingers.keys()) area.setPointerCapture(id);
    }
  };
  const move = (event: PointerEvent) => {
    const lastPlace = fingers.get(event.pointerId);
    if (!lastPlace) return;
    const place = placeOf(event);
    if (fingers.size === 2) {
      const lastPinch = pinchOf([...fingers.values()]);
      fingers.set(event.pointerId, place);
      const pinch = pinchOf([...fingers.values()]);
      view.zoomBy(lastPinch.length ? pinch.length / lastPinch.length : 1, pinch, lastPinch);
      return;
    }
    if (!hasMoved && pressStart) {
      if (Math.hypot(place.x - pressStart.x, place.y - pressStart.y) < tapTolerance) return;
      hasMoved = true;
      // Not captured before, since a tap must reach the element under the finger.
      area.setPointerCapture(event.pointerId);
    }
    fingers.set(event.pointerId, place);
    if (pressStart?.drag) pressStart.drag.moveTo(place.x - pressStart.x, place.y - pressStart.y);
    else view.moveBy(place.x - lastPlace.x, place.y - lastPlace.y);
  };
  const release = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId) || !pressStart) return;
    if (hasMoved) pressStart.drag?.end(event.type === 'pointerup');
    pressStart = undefined;
  };
  const skipClick = (event: MouseEvent) => {
    // A "click" from the keyboard follows no drag. Its `detail` is 0.
    if (hasMoved && event.detail) {
      event.stopPropagation();
      event.preventDefault();
    }
    hasMoved = false;
  };
  const zoomByWheel = (event: WheelEvent) => {
    event.preventDefault();
    areaRect = area.getBoundingClientRect();
    view.zoomBy(Math.exp(-event.deltaY / 400), placeOf(event));
  };

  area.addEventListener('pointerdown', press, { signal });
  area.addEventListener('pointermove', move, { signal });
  area.addEventListener('pointerup', release, { signal });
  area.addEventListener('pointercancel', release, { signal });
  area.addEventListener('click', skipClick, { signal, capture: true });
  area.addEventListener('wheel', zoomByWheel, { signal, passive: false });
  return () => {
    listeners.abort();
    if (hasMoved) pressStart?.drag?.end(false);
  };
}

export const sizeOf = ({ offsetWidth: width, offsetHeight: height }: HTMLElement): Size => ({ width, height });
