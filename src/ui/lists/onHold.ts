import type { MouseEvent, PointerEvent } from 'react';
import { whenHeld } from '../motion/whenHeld';

/** So long a row is held until several can be chosen. */
const holdTime = 500;

/** For the element around a row: holding it, a right click or the menu key. The row's own button keeps other presses. */
export const onHold = (run: () => void) => ({
  onPointerDownCapture: ({ nativeEvent }: PointerEvent) => whenHeld(nativeEvent, holdTime, run),
  onContextMenu: (event: MouseEvent) => {
    event.preventDefault();
    run();
  },
});
