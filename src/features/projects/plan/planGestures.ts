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

const between = ([one, other]: readonly Point[]) => ({
  x: (one!.x + other!.x) / 2,
  y: (one!.y + other!.y) / 2,
  length: Math.hypot(one!.x - other!.x, one!.y - other!.y),
});

/** One finger pans the plan or drags an item; two fingers or the wheel zoom. Returns a function that stops this. */
export function followGestures(area: HTMLElement, { view, startDrag }: GestureOptions): () => void {
  const fingers = new Map<number, Point>();
  let start: (Point & { drag?: ItemDrag }) | undefined;
  let hasMoved = false;
  const stop = new AbortController();
  const { signal } = stop;
  // Measured once per touch: measuring during a zoom would recalculate the styles for each finger.
  let corner = area.getBoundingClientRect();
  const placeOf = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX - corner.left, y: clientY - corner.top });

  const press = (event: PointerEvent) => {
    if (event.button > 0 || fingers.size >= 2 || (hasMoved && start?.drag)) return;
    if (!fingers.size) corner = area.getBoundingClientRect();
    const place = placeOf(event);
    fingers.set(event.pointerId, place);
    if (fingers.size === 1) {
      hasMoved = false;
      start = { ...place, drag: startDrag(event.target as Element) };
    } else {
      hasMoved = true;
      start = undefined;
      for (const id of fingers.keys()) area.setPointerCapture(id);
    }
  };
  const move = (event: PointerEvent) => {
    const before = fingers.get(event.pointerId);
    if (!before) return;
    const place = placeOf(event);
    if (fingers.size === 2) {
      const old = between([...fingers.values()]);
      fingers.set(event.pointerId, place);
      const now = between([...fingers.values()]);
      view.zoomBy(old.length ? now.length / old.length : 1, now, old);
      return;
    }
    if (!hasMoved && start) {
      if (Math.hypot(place.x - start.x, place.y - start.y) < tapTolerance) return;
      hasMoved = true;
      // Not captured before, since a tap must reach the element under the finger.
      area.setPointerCapture(event.pointerId);
    }
    fingers.set(event.pointerId, place);
    if (start?.drag) start.drag.moveTo(place.x - start.x, place.y - start.y);
    else view.moveBy(place.x - before.x, place.y - before.y);
  };
  const release = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId) || !start) return;
    if (hasMoved) start.drag?.end(event.type === 'pointerup');
    start = undefined;
  };
  const skipClick = (event: MouseEvent) => {
    // A "click" from the keyboard follows no drag. Its `detail` is 0.
    if (hasMoved && event.detail) {
      event.stopPropagation();
      event.preventDefault();
    }
    hasMoved = false;
  };
  const turn = (event: WheelEvent) => {
    event.preventDefault();
    corner = area.getBoundingClientRect();
    view.zoomBy(Math.exp(-event.deltaY / 400), placeOf(event));
  };

  area.addEventListener('pointerdown', press, { signal });
  area.addEventListener('pointermove', move, { signal });
  area.addEventListener('pointerup', release, { signal });
  area.addEventListener('pointercancel', release, { signal });
  area.addEventListener('click', skipClick, { signal, capture: true });
  area.addEventListener('wheel', turn, { signal, passive: false });
  return () => {
    stop.abort();
    if (hasMoved) start?.drag?.end(false);
  };
}

export const sizeOf = ({ offsetWidth: width, offsetHeight: height }: HTMLElement): Size => ({ width, height });
