import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { whenHeld } from '../../ui/motion/whenHeld';

/** The cells in which a stroke began and has come to. */
export interface Stroke {
  from: number;
  to: number;
}

/**
 * Strokes over a grid whose cells say their number in "data-cell". A mouse paints at once; a finger scrolls the page,
 * unless it has rested first. What stays in one cell without that is a tap, which the cell itself takes.
 * @param paint called with each stroke once it has ended
 */
export function useStroke(paint: (stroke: Stroke) => void) {
  const grid = useRef<HTMLDivElement>(null);
  const [stroke, setStroke] = useState<Stroke>();
  const hasRested = useRef(false);

  // The browser takes the finger for scrolling, or for a tap, unless these listeners were there before the finger.
  useEffect(() => {
    const place = grid.current!;
    const keep = (event: TouchEvent) => hasRested.current && event.preventDefault();
    place.addEventListener('touchmove', keep, { passive: false });
    place.addEventListener('touchend', keep);
    return () => {
      place.removeEventListener('touchmove', keep);
      place.removeEventListener('touchend', keep);
    };
  }, []);

  const begin = (press: { clientX: number; clientY: number }) => {
    const cell = cellAt(press);
    setStroke(cell === undefined ? undefined : { from: cell, to: cell });
  };
  const end = () => setStroke(undefined);
  const strokes = {
    ref: grid,
    onPointerDown({ nativeEvent: press }: PointerEvent) {
      hasRested.current = false;
      if (press.pointerType === 'mouse') return begin(press);
      // A second finger makes it another gesture.
      end();
      whenHeld(press, 500, () => {
        hasRested.current = true;
        begin(press);
      });
    },
    onPointerMove(event: PointerEvent) {
      const to = cellAt(event);
      if (!stroke || to === undefined || to === stroke.to) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      setStroke({ ...stroke, to });
    },
    onPointerUp(event: PointerEvent) {
      end();
      if (!stroke) return;
      // The last move may not have been drawn yet.
      const to = cellAt(event) ?? stroke.to;
      if (hasRested.current || to !== stroke.from) paint({ ...stroke, to });
    },
    onPointerCancel: end,
    // A long press would open it, and end the stroke.
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };
  return { stroke, strokes };
}

function cellAt({ clientX, clientY }: { clientX: number; clientY: number }): number | undefined {
  const cell = (document.elementFromPoint(clientX, clientY) as HTMLElement | null)?.dataset.cell;
  return cell === undefined ? undefined : Number(cell);
}
