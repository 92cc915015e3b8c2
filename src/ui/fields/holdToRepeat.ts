const patience = 500;
const pace = 250;

/**
 * Steps at once, and again while a button is held: from the 8th repeat by ten, from the 24th by a hundred.
 * Ends when a step answers false, or by the function it gives.
 */
export function holdToRepeat(step: (times: number) => boolean): () => void {
  let repeats = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const repeat = () => {
    repeats++;
    if (step(repeats < 8 ? 1 : repeats < 24 ? 10 : 100)) timer = setTimeout(repeat, pace);
  };
  if (step(1)) timer = setTimeout(repeat, patience + pace);
  return () => clearTimeout(timer);
}
