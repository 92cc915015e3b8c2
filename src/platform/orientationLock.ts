export type Orientation = 'portrait' | 'landscape';

const lockDelay = 100;

/**
 * Counts the pages that ask for landscape and give it back. The screen turns upright once none is left, but not while
 * one such page replaces another.
 */
export function orientationLock(lock: (orientation: Orientation) => void): (orientation: Orientation) => void {
  let landscapePages = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (orientation) => {
    landscapePages = Math.max(0, landscapePages + (orientation === 'landscape' ? 1 : -1));
    clearTimeout(timer);
    timer = setTimeout(() => lock(landscapePages ? 'landscape' : 'portrait'), lockDelay);
  };
}
