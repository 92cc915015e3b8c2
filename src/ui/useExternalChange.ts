import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Calls `take` once for each change of `news`. A plain effect would also run when the page is uncovered, since all
 * effects then run again, and would overwrite what the user has edited since.
 */
export function useExternalChange(take: () => void, news: readonly unknown[]): void {
  const taken = useRef(news);
  const takeNow = useEffectEvent(take);
  useEffect(() => {
    if (news.every((one, at) => Object.is(one, taken.current[at]))) return;
    taken.current = news;
    takeNow();
  });
}
