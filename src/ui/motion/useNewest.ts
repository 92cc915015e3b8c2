import { type RefObject, useEffect, useEffectEvent } from 'react';

const time = 3000;

/** What was just added comes into sight, and stands out for a moment. */
export function useNewest(place: RefObject<HTMLElement | null>, isNewest: boolean, onSeen: () => void): void {
  const forget = useEffectEvent(onSeen);
  useEffect(() => {
    if (!isNewest) return;
    place.current!.scrollIntoView({ block: 'center', behavior: 'smooth' });
    const timer = setTimeout(() => forget(), time);
    return () => clearTimeout(timer);
  }, [place, isNewest]);
}
