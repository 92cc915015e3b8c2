import { whenHeld } from '../motion/whenHeld';
import type { TimeRange } from './scales';

/** What moves under the fingers. Places are pixels from its left edge. */
export interface Movable {
  readonly range: TimeRange;
  readonly width: number;
  /** Where it begins within what is touched. */
  readonly left: number;
  show(range: TimeRange): void;
  /** A tap, or a finger that was held and now leads the cursor. */
  point(place: number, isTap: boolean): void;
}

/** A finger that goes no further has tapped. */
const slack = 12;
const holdTime = 400;

/**
 * Sideways the plot moves, upwards the page does. Two fingers zoom; each keeps the moment that it touched. After a
 * long press the cursor follows the finger.
 */
export function followGestures(area: HTMLElement, plot: Movable): () => void {
  const end = new AbortController();
  const listening = { signal: end.signal };
  /** For each finger the moment under it, once it moves the plot. */
  const fingers = new Map<number, Finger & { start: PointerEvent }>();
  let mode: 'none' | 'moving' | 'pointing' = 'none';
  let edge = 0;
  const placeOf = ({ clientX }: MouseEvent) => clientX - edge - plot.left;
  const grab = () => {
    for (const finger of fingers.values()) finger.moment = momentAt(finger.place, plot);
  };

  const press = (event: PointerEvent) => {
    if (event.button !== 0) return;
    edge = area.getBoundingClientRect().left;
    const place = placeOf(event);
    fingers.set(event.pointerId, { start: event, place, moment: momentAt(place, plot) });
    if (fingers.size > 1) {
      mode = 'moving';
      grab();
      return;
    }
    mode = 'none';
    whenHeld(event, holdTime, () => {
      if (mode !== 'none' || !fingers.has(event.pointerId)) return;
      mode = 'pointing';
      plot.point(place, false);
    });
  };

  const move = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    finger.place = placeOf(event);
    if (mode === 'pointing') return plot.point(finger.place, false);
    if (mode === 'none') {
      if (Math.abs(event.clientX - finger.start.clientX) <= slack) return;
      mode = 'moving';
      // A mouse may leave the plot while it pulls it.
      area.setPointerCapture?.(event.pointerId);
      grab();
    }
    const [one, other] = [...fingers.values()];
    plot.show(other ? stretched(one!, other, plot) : moved(one!, plot));
  };

  const lift = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!fingers.delete(event.pointerId)) return;
    const way = Math.hypot(event.clientX - finger!.start.clientX, event.clientY - finger!.start.clientY);
    if (mode === 'none' && event.type === 'pointerup' && way <= slack) plot.point(finger!.place, true);
    // The finger that stays goes on from here.
    if (fingers.size) grab();
    else mode = 'none';
  };

  area.addEventListener('pointerdown', press, listening);
  area.addEventListener('pointermove', move, listening);
  for (const type of ['pointerup', 'pointercancel'] as const) area.addEventListener(type, lift, listening);
  // The page would scroll away under the finger that leads the cursor.
  const keepStill = (event: TouchEvent) => mode === 'pointing' && event.cancelable && event.preventDefault();
  area.addEventListener('touchmove', keepStill, { ...listening, passive: false });
  // Two fingers on a laptop's pad come as a wheel; the browser would zoom the whole app.
  const pinch = (event: WheelEvent) => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    edge = area.getBoundingClientRect().left;
    const { from, to } = plot.range;
    const moment = momentAt(placeOf(event), plot);
    const factor = Math.exp(event.deltaY / 100);
    plot.show({ from: moment - (moment - from) * factor, to: moment + (to - moment) * factor });
  };
  area.addEventListener('wheel', pinch, { ...listening, passive: false });
  return () => end.abort();
}

function momentAt(place: number, { range: { from, to }, width }: Movable): number {
  return from + (place / width) * (to - from);
}

interface Finger {
  place: number;
  moment: number;
}

function moved({ place, moment }: Finger, plot: Movable): TimeRange {
  const way = moment - momentAt(place, plot);
  return { from: plot.range.from + way, to: plot.range.to + way };
}

function stretched(one: Finger, other: Finger, plot: Movable): TimeRange {
  const [left, right] = one.moment <= other.moment ? [one, other] : [other, one];
  const perPixel = (right.moment - left.moment) / Math.max(right.place - left.place, 20);
  const from = left.moment - left.place * perPixel;
  return { from, to: from + plot.width * perPixel };
}
