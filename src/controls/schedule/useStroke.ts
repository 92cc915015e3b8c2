import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { whenHeld } from '../../ui/motion/whenHeld';

/** A finger that goes no further may still tap. */
const slack = 8;

/** The cells in which a stroke began and has come to. */
export interface Stroke {
  from: number;
  to: number;
}

/**
 * Strokes over a grid whose cells say their number in "data-cell". A mouse paints at once, and so does a finger that
 * sets out where the grid's "touch-action" lets nothing scroll; elsewhere it paints once it has rested. What stays in
 * one cell without that is a tap, which the cell itself takes.
 * @param paint called with each stroke once it has ended
 */
export function useStroke(paint: (stroke: Stroke) => void) {
  const grid = useRef<HTMLDivElement>(null);
  const [stroke, setStroke] = useState<Stroke>();
  const finger = useRef<PressPlace>(undefined);
  const isPainting = useRef(false);
  const last = useRef<PressPlace & { cell?: number }>(undefined);

  // The browser takes the finger for scrolling, or for a tap, unless these listeners were there before the finger.
  useEffect(() => {
    const place = grid.current!;
    const keep = (event: TouchEvent) => isPainting.current && event.preventDefault();
    place.addEventListener('touchmove', keep, { passive: false });
    place.addEventListener('touchend', keep);
    return () => {
      place.removeEventListener('touchmove', keep);
      place.removeEventListener('touchend', keep);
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
  /** The cell that the pointer has come to; beside the grid, the last one on its way there. */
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
      // A second finger makes it another gesture.
      end();
      if (!press.isPrimary) return;
      finger.current = press;
      whenHeld(press, 500, () => paintBy(press));
    },
    onPointerMove(event: PointerEvent) {
      const press = finger.current;
      if (!stroke && !press) return;
      const to = reach(event);
      if (press && hasSetOut(press, event)) {
        event.currentTarget.setPointerCapture(event.pointerId);
        return paintBy(press, to);
      }
      if (!stroke || to === undefined || to === stroke.to) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      setStroke({ ...stroke, to });
    },
    // A quick mouse is gone before it has moved over a second cell.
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
      // The last move may not have been drawn yet.
      const to = reach(event) ?? stroke.to;
      if (isPainting.current || to !== stroke.from) paint({ ...stroke, to });
    },
    onPointerCancel() {
      finger.current = undefined;
      end();
    },
    // A long press would open it, and end the stroke.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
  return { stroke, strokes };
}

interface PressPlace {
  clientX: number;
  clientY: number;
}

/** Where the grid scrolls, the browser may take the finger. */
function hasSetOut(from: PressPlace, { clientX, clientY, currentTarget }: PointerEvent): boolean {
  const [across, down] = [Math.abs(clientX - from.clientX), Math.abs(clientY - from.clientY)];
  const isUpright = getComputedStyle(currentTarget).touchAction.includes('pan-y');
  return isUpright ? across > Math.max(slack, down) : down > Math.max(slack, across);
}

function cellAt({ clientX, clientY }: PressPlace): number | undefined {
  const cell = (document.elementFromPoint(clientX, clientY) as HTMLElement | null)?.dataset.cell;
  return cell === undefined ? undefined : Number(cell);
}

/** The cell at a place, or else the last one on the straight way there. */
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
