const patience = 500;
const pace = 250;

/**
 * Steps while a button is held, but not before half a second: the finger may be about to scroll. From the 8th repeat on
 * it goes by ten, from the 24th by a hundred. Ends when a step answers false, or by the function it gives; that tells
 * whether there was a step.
 */
export function holdToRepeat(step: (times: number) => boolean): () => boolean {
  let repeats = 0;
  let timer = setTimeout(go, patience);
  function go() {
    const times = repeats < 8 ? 1 : repeats < 24 ? 10 : 100;
    repeats++;
    if (step(times)) timer = setTimeout(go, pace);
  }
  return () => {
    clearTimeout(timer);
    return repeats > 0;
  };
}
