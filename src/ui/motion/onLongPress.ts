/** How many pixels a finger may move and still tap or hold. */
export const tapTolerance = 10;

/**
 * Calls `run` once a finger or the mouse has been held for `time` milliseconds.
 * @param canPull Whether a mouse can also start by dragging at once; a finger would scroll by that
 */
export function onLongPress(press: PointerEvent, time: number, run: () => void, canPull = false): void {
  if (press.button !== 0) return;
  const listeners = new AbortController();
  const timer = setTimeout(() => {
    listeners.abort();
    run();
  }, time);
  const giveUp = () => {
    clearTimeout(timer);
    listeners.abort();
  };
  const listening = { signal: listeners.signal, capture: true };
  // A second finger makes it another gesture.
  for (const type of ['pointerup', 'pointercancel', 'pointerdown']) addEventListener(type, giveUp, listening);
  addEventListener(
    'pointermove',
    ({ clientX, clientY }) => {
      if (Math.hypot(clientX - press.clientX, clientY - press.clientY) <= tapTolerance) return;
      giveUp();
      if (canPull && press.pointerType === 'mouse') run();
    },
    listening,
  );
}
