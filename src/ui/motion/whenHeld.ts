/** A finger that goes further is on its way somewhere. */
const slack = 10;

/**
 * Runs once the finger, or the mouse, has rested for so many milliseconds.
 * @param canPull whether a mouse that pulls needn't rest: unlike a finger, it doesn't scroll by that
 */
export function whenHeld(press: PointerEvent, time: number, run: () => void, canPull = false): void {
  if (press.button !== 0) return;
  const end = new AbortController();
  const timer = setTimeout(() => {
    end.abort();
    run();
  }, time);
  const giveUp = () => {
    clearTimeout(timer);
    end.abort();
  };
  const listening = { signal: end.signal, capture: true };
  // A second finger makes it another gesture.
  for (const type of ['pointerup', 'pointercancel', 'pointerdown']) addEventListener(type, giveUp, listening);
  addEventListener(
    'pointermove',
    ({ clientX, clientY }) => {
      if (Math.hypot(clientX - press.clientX, clientY - press.clientY) <= slack) return;
      giveUp();
      if (canPull && press.pointerType === 'mouse') run();
    },
    listening,
  );
}
