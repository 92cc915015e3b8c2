import { type RefObject, useEffect, useEffectEvent } from 'react';

const highlightTime = 3000;

/** Scrolls to a new item, and calls `onSeen` when its highlight is to end. */
export function useHighlight(item: RefObject<HTMLElement | null>, isNewest: boolean, onSeen: () => void): void {
  const endHighlight = useEffectEvent(onSeen);
  useEffect(() => {
    if (!isNewest) return;
    item.current!.scrollIntoView({ block: 'center', behavior: 'smooth' });
    const timer = setTimeout(() => endHighlight(), highlightTime);
    return () => clearTimeout(timer);
  }, [item, isNewest]);
}
