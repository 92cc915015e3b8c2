import type { MouseEvent, PointerEvent } from 'react';
import { whenHeld } from '../motion/whenHeld';

/** How long a row is held to start selecting rows, in milliseconds. */
const holdTime = 500;

/** Handlers for the element around a row, which call `run` on a long press, a right click or the menu key. */
export const onHold = (run: () => void) => ({
  onPointerDownCapture: ({ nativeEvent }: PointerEvent) => whenHeld(nativeEvent, holdTime, run),
  onContextMenu: (event: MouseEvent) => {
    event.preventDefault();
    run();
  },
});
