import type { PlanView, Point, Size } from './planView';

/** A finger that moves less means a tap. */
export const tapRoom = 6;

/** An item under the finger. */
export interface Held {
  moveTo(x: number, y: number): void;
  end(isKept: boolean): void;
}

export interface PlanHand {
  view: PlanView;
  /** What a finger that goes down there can drag; otherwise it moves the plan. */
  take(target: Element): Held | undefined;
}

const between = ([one, other]: readonly Point[]) => ({
  x: (one!.x + other!.x) / 2,
  y: (one!.y + other!.y) / 2,
  length: Math.hypot(one!.x - other!.x, one!.y - other!.y),
});

/** One finger moves the plan or what it holds, two fingers or the wheel zoom. Gives the way to end it. */
export function followGestures(area: HTMLElement, { view, take }: PlanHand): () => void {
  const fingers = new Map<number, Point>();
  let start: (Point & { held?: Held }) | undefined;
  let hasMoved = false;
  const stop = new AbortController();
  const { signal } = stop;
  // Measured once for each touch: whoever measures while the plan zooms has it styled for each finger.
  let corner = area.getBoundingClientRect();
  const placeOf = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX - corner.left, y: clientY - corner.top });

  const press = (event: PointerEvent) => {
    if (event.button > 0 || fingers.size >= 2 || (hasMoved && start?.held)) return;
    if (!fingers.size) corner = area.getBoundingClientRect();
    const place = placeOf(event);
    fingers.set(event.pointerId, place);
    if (fingers.size === 1) {
      hasMoved = false;
      start = { ...place, held: take(event.target as Element) };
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
      if (Math.hypot(place.x - start.x, place.y - start.y) < tapRoom) return;
      hasMoved = true;
      // Not before: a tap belongs to what lies under the finger.
      area.setPointerCapture(event.pointerId);
    }
    fingers.set(event.pointerId, place);
    if (start?.held) start.held.moveTo(place.x - start.x, place.y - start.y);
    else view.moveBy(place.x - before.x, place.y - before.y);
  };
  const release = (event: PointerEvent) => {
    if (!fingers.delete(event.pointerId) || !start) return;
    if (hasMoved) start.held?.end(event.type === 'pointerup');
    start = undefined;
  };
  const skipClick = (event: MouseEvent) => {
    // The keyboard's "click" has no finger before it.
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
    if (hasMoved) start?.held?.end(false);
  };
}

export const sizeOf = ({ offsetWidth: width, offsetHeight: height }: HTMLElement): Size => ({ width, height });
