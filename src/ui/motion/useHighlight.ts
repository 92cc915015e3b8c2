import { type RefObject, useEffect, useEffectEvent } from 'react';

const highlightTime = 3000;

/** Scrolls to a new item, and calls `onSeen` when its highlight is to end. */
export function useHighlight(place: RefObject<HTMLElement | null>, isNewest: boolean, onSeen: () => void): void {
  const forget = useEffectEvent(onSeen);
  useEffect(() => {
    if (!isNewest) return;
    place.current!.scrollIntoView({ block: 'center', behavior: 'smooth' });
    const timer = setTimeout(() => forget(), highlightTime);
    return () => clearTimeout(timer);
  }, [place, isNewest]);
}
