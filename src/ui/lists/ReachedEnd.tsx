import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';

interface ReachedEndProps {
  onReach: () => void;
  /** How many pixels before the end counts as near. */
  distance?: number;
  children?: ReactNode;
}

/**
 * Stands at the end of a list and tells once that the user comes near it. Give it another `key` with every further
 * part of the list.
 */
export function ReachedEnd({ onReach, distance = 1000, children }: ReachedEndProps) {
  const mark = useRef<HTMLDivElement>(null);
  const reach = useEffectEvent(onReach);
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some((entry) => entry.isIntersecting)) return;
        observer.disconnect();
        reach();
      },
      // The margin counts only around what scrolls the list, so that has to be named.
      { root: scrollerOf(mark.current!), rootMargin: `${distance}px` },
    );
    observer.observe(mark.current!);
    return () => observer.disconnect();
  }, [distance]);
  return <div ref={mark}>{children}</div>;
}

/** What scrolls an element. */
export function scrollerOf(element: Element): Element | null {
  const { parentElement } = element;
  if (!parentElement || /auto|scroll/.test(getComputedStyle(parentElement).overflowY)) return parentElement;
  return scrollerOf(parentElement);
}
