import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';

const doubleTapTime = 300;

interface Taps {
  /** Called when no second tap follows. */
  onTap: () => void;
  onSecondTap: () => void;
}

/** Distinguishes single and double taps on a tile. */
export function useTaps({ onTap, onSecondTap }: Taps): { isTapped: boolean; tap: () => void } {
  const [isTapped, setTapped] = useState(false);
  const runTap = useEffectEvent(onTap);
  useEffect(() => {
    if (!isTapped) return;
    const timer = setTimeout(() => {
      setTapped(false);
      runTap();
    }, doubleTapTime);
    return () => {
      clearTimeout(timer);
      // Another page covers the tile now: drop the pending tap.
      setTapped(false);
    };
  }, [isTapped]);
  const tap = () => {
    setTapped(!isTapped);
    if (isTapped) onSecondTap();
  };
  return { isTapped, tap };
}

/**
 * Whether a tap hit the tile itself and none of its controls. For keyboards and screen readers, the name is a button.
 */
export const isTapOnTile = ({ target }: MouseEvent): boolean => !(target as Element).closest('button, input, label');

/** Whether to render a tile's back: while it shows, and `turnTime` milliseconds longer, until the tile has turned. */
export function useBackSide(isTurned: boolean, turnTime: number): boolean {
  const [hasBack, setHasBack] = useState(isTurned);
  if (isTurned && !hasBack) setHasBack(true);
  useEffect(() => {
    if (isTurned || !hasBack) return;
    const timer = setTimeout(() => setHasBack(false), turnTime);
    return () => clearTimeout(timer);
  }, [isTurned, hasBack, turnTime]);
  return hasBack;
}
