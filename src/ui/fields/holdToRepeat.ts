const firstDelay = 500;
const repeatInterval = 250;

/**
 * Repeats a step while a button is held, but only after half a second, since the finger may be about to scroll. Steps
 * by ten after 8 repeats and by a hundred after 24. Ends when `step` returns false, or by the returned function, which
 * tells whether there was a step.
 */
export function holdToRepeat(step: (times: number) => boolean): () => boolean {
  let repeats = 0;
  let timer = setTimeout(repeat, firstDelay);
  function repeat() {
    const times = repeats < 8 ? 1 : repeats < 24 ? 10 : 100;
    repeats++;
    if (step(times)) timer = setTimeout(repeat, repeatInterval);
  }
  return () => {
    clearTimeout(timer);
    return repeats > 0;
  };
}
