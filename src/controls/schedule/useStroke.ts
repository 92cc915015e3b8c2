import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { onLongPress } from '../../ui/motion/onLongPress';

/** How far a finger can move in a tap, in pixels. */
const slack = 8;

/** The first and the current cell of a stroke. */
export interface Stroke {
  from: number;
  to: number;
}

/**
 * Handles strokes over a grid whose cells have their number in "data-cell". A mouse paints at once, and so does a
 * finger in a direction that the grid's "touch-action" doesn't scroll; in others, it paints after a long press. Any
 * other press within one cell is a tap, which the cell itself handles.
 * @param paint called with each stroke once it has ended
 */
export function useStroke(paint: (stroke: Stroke) => void) {
  const grid = useRef<HTMLDivElement>(null);
  const [stroke, setStroke] = useState<Stroke>();
  const finger = useRef<PressPlace>(undefined);
  const isPainting = useRef(false);
  const last = useRef<PressPlace & { cell?: number }>(undefined);

  // Unless these listeners exist before the touch, the browser treats it as scrolling or a tap.
  useEffect(() => {
    const place = grid.current!;
    const preventTouch = (event: TouchEvent) => isPainting.current && event.preventDefault();
    place.addEventListener('touchmove', preventTouch, { passive: false });
    place.addEventListener('touchend', preventTouch);
    return () => {
      place.removeEventListener('touchmove', preventTouch);
      place.removeEventListener('touchend', preventTouch);
    };
  }, []);

  const begin = (press: PressPlace, to = cellAt(press)) => {
    const from = cellAt(press);
    setStroke(from === undefined || to === undefined ? undefined : { from, to });
  };
  const paintBy = (press: PressPlace, to?: number) => {
    finger.current = undefined;
    isPainting.current = true;
    begin(press, to);
  };
  /** The cell under the pointer, or the last one on its way out of the grid. */
  const reach = ({ clientX, clientY }: PressPlace) => {
    const { cell, ...before } = last.current!;
    last.current = { clientX, clientY, cell: lastCell(before, { clientX, clientY }) ?? cell };
    return last.current.cell;
  };
  const end = () => setStroke(undefined);
  const strokes = {
    ref: grid,
    onPointerDown({ nativeEvent: press }: PointerEvent) {
      isPainting.current = false;
      finger.current = undefined;
      last.current = { clientX: press.clientX, clientY: press.clientY };
      if (press.pointerType === 'mouse') return begin(press);
      // A second finger means another gesture.
      end();
      if (!press.isPrimary) return;
      finger.current = press;
      onLongPress(press, 500, () => paintBy(press));
    },
    onPointerMove(event: PointerEvent) {
      const press = finger.current;
      if (!stroke && !press) return;
      const to = reach(event);
      if (press && hasBegunStroke(press, event)) {
        event.currentTarget.setPointerCapture(event.pointerId);
        return paintBy(press, to);
      }
      if (!stroke || to === undefined || to === stroke.to) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      setStroke({ ...stroke, to });
    },
    // A fast mouse can leave before it has moved over a second cell.
    onPointerLeave(event: PointerEvent) {
      if (!stroke) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      isPainting.current = true;
      setStroke({ ...stroke, to: reach(event) ?? stroke.to });
    },
    onPointerUp(event: PointerEvent) {
      end();
      finger.current = undefined;
      if (!stroke) return;
      // The last move may not have been rendered yet.
      const to = reach(event) ?? stroke.to;
      if (isPainting.current || to !== stroke.from) paint({ ...stroke, to });
    },
    onPointerCancel() {
      finger.current = undefined;
      end();
    },
    // A long press would open the context menu and end the stroke.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
  return { stroke, strokes };
}

interface PressPlace {
  clientX: number;
  clientY: number;
}

/** Whether a finger has moved far enough, in a direction that doesn't scroll. */
function hasBegunStroke(from: PressPlace, { clientX, clientY, currentTarget }: PointerEvent): boolean {
  const [across, down] = [Math.abs(clientX - from.clientX), Math.abs(clientY - from.clientY)];
  const isUpright = getComputedStyle(currentTarget).touchAction.includes('pan-y');
  return isUpright ? across > Math.max(slack, down) : down > Math.max(slack, across);
}

function cellAt({ clientX, clientY }: PressPlace): number | undefined {
  const cell = (document.elementFromPoint(clientX, clientY) as HTMLElement | null)?.dataset.cell;
  return cell === undefined ? undefined : Number(cell);
}

/** The cell at a place, or the last one on the straight line to it. */
function lastCell(from: PressPlace, to: PressPlace): number | undefined {
  const [across, down] = [from.clientX - to.clientX, from.clientY - to.clientY];
  const steps = Math.ceil(Math.hypot(across, down) / 4);
  for (let step = 0; step <= steps; step++) {
    const part = step / (steps || 1);
    const cell = cellAt({ clientX: to.clientX + across * part, clientY: to.clientY + down * part });
    if (cell !== undefined) return cell;
  }
  return undefined;
}
