import { onLongPress } from '../motion/onLongPress';
import type { TimeRange } from './scales';

/** A plot that gestures can move. `x` is always in pixels from its left edge. */
export interface Movable {
  readonly range: TimeRange;
  readonly width: number;
  /** The plot's offset in the touched element. */
  readonly left: number;
  show(range: TimeRange): void;
  /** Called on a tap, and while the finger moves after a long press. */
  moveCursor(x: number, isTap: boolean): void;
}

/** How many pixels a finger may move and still tap. */
const tapTolerance = 12;
const holdTime = 400;

/**
 * Horizontal drags move the plot, vertical ones scroll the page. Two fingers zoom, and each keeps the moment that it
 * touched. After a long press the cursor follows the finger.
 */
export function followGestures(area: HTMLElement, plot: Movable): () => void {
  const listeners = new AbortController();
  const listening = { signal: listeners.signal };
  /** The moment under each finger, by pointer id. */
  const fingers = new Map<number, Finger & { start: PointerEvent }>();
  let mode: 'none' | 'moving' | 'pointing' = 'none';
  let areaLeft = 0;
  const xOf = ({ clientX }: MouseEvent) => clientX - areaLeft - plot.left;
  const holdMoments = () => {
    for (const finger of fingers.values()) finger.moment = momentAt(finger.x, plot);
  };

  const press = (event: PointerEvent) => {
    if (event.button !== 0) return;
    areaLeft = area.getBoundingClientRect().left;
    const x = xOf(event);
    fingers.set(event.pointerId, { start: event, x, moment: momentAt(x, plot) });
    if (fingers.size > 1) {
      mode = 'moving';
      holdMoments();
      return;
    }
    mode = 'none';
    onLongPress(event, holdTime, () => {
      if (mode !== 'none' || !fingers.has(event.pointerId)) return;
      mode = 'pointing';
      plot.moveCursor(x, false);
    });
  };

  const move = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!finger) return;
    finger.x = xOf(event);
    if (mode === 'pointing') return plot.moveCursor(finger.x, false);
    if (mode === 'none') {
      if (Math.abs(event.clientX - finger.start.clientX) <= tapTolerance) return;
      mode = 'moving';
      // A mouse may leave the plot during a drag.
      area.setPointerCapture?.(event.pointerId);
      holdMoments();
    }
    const [one, other] = [...fingers.values()];
    plot.show(other ? zoomedRange(one!, other, plot) : shiftedRange(one!, plot));
  };

  const release = (event: PointerEvent) => {
    const finger = fingers.get(event.pointerId);
    if (!fingers.delete(event.pointerId)) return;
    const distance = Math.hypot(event.clientX - finger!.start.clientX, event.clientY - finger!.start.clientY);
    if (mode === 'none' && event.type === 'pointerup' && distance <= tapTolerance) plot.moveCursor(finger!.x, true);
    // The remaining finger goes on from here.
    if (fingers.size) holdMoments();
    else mode = 'none';
  };

  area.addEventListener('pointerdown', press, listening);
  area.addEventListener('pointermove', move, listening);
  for (const type of ['pointerup', 'pointercancel'] as const) area.addEventListener(type, release, listening);
  // Keeps the page from scrolling while the finger moves the cursor.
  const preventScroll = (event: TouchEvent) => mode === 'pointing' && event.cancelable && event.preventDefault();
  area.addEventListener('touchmove', preventScroll, { ...listening, passive: false });
  area.addEventListener('wheel', (event) => zoomByTrackpad(event, area, plot), { ...listening, passive: false });
  return () => listeners.abort();
}

/** A pinch on a trackpad arrives as a wheel event. The browser would zoom the whole app. */
function zoomByTrackpad(event: WheelEvent, area: HTMLElement, plot: Movable): void {
  if (!event.ctrlKey) return;
  event.preventDefault();
  const { from, to } = plot.range;
  const moment = momentAt(event.clientX - area.getBoundingClientRect().left - plot.left, plot);
  const factor = Math.exp(event.deltaY / 100);
  plot.show({ from: moment - (moment - from) * factor, to: moment + (to - moment) * factor });
}

function momentAt(x: number, { range: { from, to }, width }: Movable): number {
  return from + (x / width) * (to - from);
}

interface Finger {
  x: number;
  moment: number;
}

function shiftedRange({ x, moment }: Finger, plot: Movable): TimeRange {
  const shift = moment - momentAt(x, plot);
  return { from: plot.range.from + shift, to: plot.range.to + shift };
}

function zoomedRange(one: Finger, other: Finger, plot: Movable): TimeRange {
  const [left, right] = one.moment <= other.moment ? [one, other] : [other, one];
  const perPixel = (right.moment - left.moment) / Math.max(right.x - left.x, 20);
  const from = left.moment - left.x * perPixel;
  return { from, to: from + plot.width * perPixel };
}
