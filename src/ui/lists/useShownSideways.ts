import { type RefObject, useLayoutEffect, useRef } from 'react';

/** So much of its neighbour stays in sight. */
const peek = 32;

/**
 * For an item of a strip: once it is chosen, the strip scrolls to it, and nothing else does.
 * @param count of the items, if others can come and push it out of sight
 */
export function useShownSideways<E extends HTMLElement>(isChosen: boolean, count?: number): RefObject<E | null> {
  const item = useRef<E>(null);
  useLayoutEffect(() => {
    if (!isChosen) return;
    const strip = item.current!.parentElement!;
    const view = strip.getBoundingClientRect();
    const { left, right } = item.current!.getBoundingClientRect();
    if (left < view.left + peek) strip.scrollLeft += left - peek - view.left;
    else if (right > view.right - peek) strip.scrollLeft += right + peek - view.right;
  }, [isChosen, count]);
  return item;
}
