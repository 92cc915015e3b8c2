import { onLongPress } from '../motion/onLongPress';
import type { TimeRange } from './scales';

/** A plot that gestures can move. Places are pixels from its left edge. */
export interface Movable {
  readonly range: TimeRange;
  readonly width: number;
  /** The plot's offset in the touched element. */
  readonly left: number;
  show(range: TimeRange): void;
  /** Called on a tap, and while the finger moves after a long press. */
  point(place: number, isTap: boolean): void;
}

/** How many pixels a finger may move and still tap. */
const slack = 12;
const holdTime = 400;

/**
 * Horizontal drags move the plot, vertical ones scroll the page. Two fingers zoom, and each keeps the moment that it
 * touched. After a long press the cursor follows the finger.
 */
export function followGestures(area: HTMLElement, plot: Movable): () => void {
  const end = new AbortController();
  const listening = { signal: end.signal };
  /** The moment under each finger, by pointer id. */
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
    onLongPress(event, holdTime, () => {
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
      // A mouse may leave the plot during a drag.
      area.setPointerCapture?.(event.pointerId);
      grab();
    }
    const [one, other] = [...fingers.values()];
    plot.show(other ? stretched(one!, other, plot) : moved(one!, plot));
  };

  const lift = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!fingers.delete(event.pointerId)) return;
    const distance = Math.hypot(event.clientX - finger!.start.clientX, event.clientY - finger!.start.clientY);
    if (mode === 'none' && event.type === 'pointerup' && distance <= slack) plot.point(finger!.place, true);
    // The remaining finger goes on from here.
    if (fingers.size) grab();
    else mode = 'none';
  };

  area.addEventListener('pointerdown', press, listening);
  area.addEventListener('pointermove', move, listening);
  for (const type of ['pointerup', 'pointercancel'] as const) area.addEventListener(type, lift, listening);
  // Keeps the page from scrolling while the finger moves the cursor.
  const keepStill = (event: TouchEvent) => mode === 'pointing' && event.cancelable && event.preventDefault();
  area.addEventListener('touchmove', keepStill, { ...listening, passive: false });
  // A pinch on a trackpad arrives as a wheel event. The browser would zoom the whole app.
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
  const shift = moment - momentAt(place, plot);
  return { from: plot.range.from + shift, to: plot.range.to + shift };
}

function stretched(one: Finger, other: Finger, plot: Movable): TimeRange {
  const [left, right] = one.moment <= other.moment ? [one, other] : [other, one];
  const perPixel = (right.moment - left.moment) / Math.max(right.place - left.place, 20);
  const from = left.moment - left.place * perPixel;
  return { from, to: from + plot.width * perPixel };
}
