import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { onLongPress } from '../../ui/motion/onLongPress';

/** How far a finger can move in a tap, in pixels. */
const tapTolerance = 8;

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
 * @param brush the value that is painted; a stroke is dropped when it changes
 */
export function useStroke(paint: (stroke: Stroke) => void, brush: number | undefined) {
  const grid = useRef<HTMLDivElement>(null);
  const [begunStroke, setStroke] = useState<Stroke & { brush: number | undefined }>();
  const stroke = begunStroke?.brush === brush ? begunStroke : undefined;
  /** Where a finger went down that may still tap, scroll or paint. */
  const undecidedTouch = useRef<PointerPlace>(undefined);
  /** Whether the last press paints even within one cell, and the browser must neither scroll nor tap. */
  const isPainting = useRef(false);
  /** The last known place of the pointer, and the last cell on its way. */
  const lastPointer = useRef<PointerPlace & { cell?: number }>(undefined);

  // Unless these listeners exist before the touch, the browser treats it as scrolling or a tap.
  useEffect(() => {
    const element = grid.current!;
    const preventTouch = (event: TouchEvent) => isPainting.current && event.preventDefault();
    element.addEventListener('touchmove', preventTouch, { passive: false });
    element.addEventListener('touchend', preventTouch);
    return () => {
      element.removeEventListener('touchmove', preventTouch);
      element.removeEventListener('touchend', preventTouch);
    };
  }, []);

  const beginStroke = (press: PointerPlace, to?: number) => {
    const from = cellAt(press);
    setStroke(from === undefined ? undefined : { from, to: to ?? from, brush });
  };
  const paintByTouch = (press: PointerPlace, to?: number) => {
    undecidedTouch.current = undefined;
    isPainting.current = true;
    beginStroke(press, to);
  };
  /** The cell under the pointer, or the last one on its way out of the grid. */
  const trackCell = ({ clientX, clientY }: PointerPlace) => {
    const { cell, ...before } = lastPointer.current!;
    lastPointer.current = { clientX, clientY, cell: lastCell(before, { clientX, clientY }) ?? cell };
    return lastPointer.current.cell;
  };
  const endStroke = () => setStroke(undefined);
  const handlers = {
    ref: grid,
    onPointerDown({ nativeEvent: press }: PointerEvent) {
      isPainting.current = false;
      undecidedTouch.current = undefined;
      lastPointer.current = { clientX: press.clientX, clientY: press.clientY };
      if (press.pointerType === 'mouse') return beginStroke(press);
      // A second finger means another gesture.
      endStroke();
      if (!press.isPrimary) return;
      undecidedTouch.current = press;
      onLongPress(press, 500, () => paintByTouch(press));
    },
    onPointerMove(event: PointerEvent) {
      const press = undecidedTouch.current;
      if (!stroke && !press) return;
      const to = trackCell(event);
      if (press && hasBegunStroke(press, event)) {
        event.currentTarget.setPointerCapture(event.pointerId);
        return paintByTouch(press, to);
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
      setStroke({ ...stroke, to: trackCell(event) ?? stroke.to });
    },
    onPointerUp(event: PointerEvent) {
      endStroke();
      undecidedTouch.current = undefined;
      if (!stroke) return;
      // The last move may not have been rendered yet.
      const to = trackCell(event) ?? stroke.to;
      if (isPainting.current || to !== stroke.from) paint({ ...stroke, to });
    },
    onPointerCancel() {
      undecidedTouch.current = undefined;
      endStroke();
    },
    // A long press would open the context menu and end the stroke.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
  return { stroke, handlers };
}

interface PointerPlace {
  clientX: number;
  clientY: number;
}

/** Whether a finger has moved far enough, in a direction that doesn't scroll. */
function hasBegunStroke(from: PointerPlace, { clientX, clientY, currentTarget }: PointerEvent): boolean {
  const [across, down] = [Math.abs(clientX - from.clientX), Math.abs(clientY - from.clientY)];
  const isUpright = getComputedStyle(currentTarget).touchAction.includes('pan-y');
  return isUpright ? across > Math.max(tapTolerance, down) : down > Math.max(tapTolerance, across);
}

function cellAt({ clientX, clientY }: PointerPlace): number | undefined {
  const cell = (document.elementFromPoint(clientX, clientY) as HTMLElement | null)?.dataset.cell;
  return cell === undefined ? undefined : Number(cell);
}

/** The cell at a place, or the last one on the straight line to it. */
function lastCell(from: PointerPlace, to: PointerPlace): number | undefined {
  const [across, down] = [from.clientX - to.clientX, from.clientY - to.clientY];
  const steps = Math.ceil(Math.hypot(across, down) / 4);
  for (let step = 0; step <= steps; step++) {
    const part = step / (steps || 1);
    const cell = cellAt({ clientX: to.clientX + across * part, clientY: to.clientY + down * part });
    if (cell !== undefined) return cell;
  }
  return undefined;
}
