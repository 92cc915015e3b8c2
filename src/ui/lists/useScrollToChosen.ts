import { type RefObject, useLayoutEffect, useRef } from 'react';

/** How many pixels of the neighbour stay visible. */
const visibleNeighbour = 16;

/**
 * Scrolls a horizontal strip to its chosen item, without scrolling the page.
 * @param count The number of items, if added items can push the chosen one out of view
 */
export function useScrollToChosen<E extends HTMLElement>(isChosen: boolean, count?: number): RefObject<E | null> {
  const item = useRef<E>(null);
  useLayoutEffect(() => {
    if (!isChosen) return;
    const strip = item.current!.parentElement!;
    const view = strip.getBoundingClientRect();
    const { left, right } = item.current!.getBoundingClientRect();
    if (left < view.left + visibleNeighbour) strip.scrollLeft += left - visibleNeighbour - view.left;
    else if (right > view.right - visibleNeighbour) strip.scrollLeft += right + visibleNeighbour - view.right;
  }, [isChosen, count]);
  return item;
}
