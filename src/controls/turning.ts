import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';

const secondTap = 300;

interface Taps {
  /** Once no second tap has come. */
  onTap: () => void;
  onSecondTap: () => void;
}

/** Tells one tap on a tile from two. */
export function useTaps({ onTap, onSecondTap }: Taps): { isTapped: boolean; tap: () => void } {
  const [isTapped, setTapped] = useState(false);
  const act = useEffectEvent(onTap);
  useEffect(() => {
    if (!isTapped) return;
    const timer = setTimeout(() => {
      setTapped(false);
      act();
    }, secondTap);
    return () => {
      clearTimeout(timer);
      // Another page has come, which the tap didn't mean.
      setTapped(false);
    };
  }, [isTapped]);
  const tap = () => {
    setTapped(!isTapped);
    if (isTapped) onSecondTap();
  };
  return { isTapped, tap };
}

/** Whether a tap is meant for the tile. Its name is a button of its own, for those who don't tap. */
export const isBesideControls = ({ target }: MouseEvent): boolean =>
  !(target as Element).closest('button, input, label');

/** Whether a tile needs its back: while that shows, and so many milliseconds longer, until the tile has turned. */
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
