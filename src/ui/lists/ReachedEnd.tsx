import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';

interface ReachedEndProps {
  onReach: () => void;
  /** How many pixels before the end `onReach` is called. */
  distance?: number;
  children?: ReactNode;
}

/**
 * Marks the end of a list and calls `onReach` once, when the user scrolls near it. Needs a new `key` with every further
 * part of the list.
 */
export function ReachedEnd({ onReach, distance = 1000, children }: ReachedEndProps) {
  const endMark = useRef<HTMLDivElement>(null);
  const reportReach = useEffectEvent(onReach);
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some((entry) => entry.isIntersecting)) return;
        observer.disconnect();
        reportReach();
      },
      // `rootMargin` has an effect only if the root is the element that scrolls the list.
      { root: scrollerOf(endMark.current!), rootMargin: `${distance}px` },
    );
    observer.observe(endMark.current!);
    return () => observer.disconnect();
  }, [distance]);
  return <div ref={endMark}>{children}</div>;
}

/** The closest scrolling ancestor. */
export function scrollerOf(element: Element): Element | null {
  const { parentElement } = element;
  if (!parentElement || /auto|scroll/.test(getComputedStyle(parentElement).overflowY)) return parentElement;
  return scrollerOf(parentElement);
}
