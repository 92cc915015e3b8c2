import type { MouseEvent, PointerEvent } from 'react';
import { onLongPress } from '../motion/onLongPress';

/** How long a row is held to start selecting rows, in milliseconds. */
const holdTime = 500;

/** Handlers for the element around a row, which call `run` on a long press, a right click or the menu key. */
export const longPressHandlers = (run: () => void) => ({
  onPointerDownCapture: ({ nativeEvent }: PointerEvent) => onLongPress(nativeEvent, holdTime, run),
  onContextMenu: (event: MouseEvent) => {
    event.preventDefault();
    run();
  },
});
