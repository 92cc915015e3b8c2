import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import { useApp } from './appContext';

/** The present time, which moves on every half minute while the view is on show. */
export function useNow(): Date {
  const { foreground } = useApp();
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    const tick = () => setNow(new Date());
    const stopTicking = foreground.every(30_000, tick);
    // Without a connection that tells no return of the app, and the night would be over half a minute late.
    const stopWatching = reaction(
      () => foreground.isActive,
      (isActive) => isActive && tick(),
    );
    return () => {
      stopTicking();
      stopWatching();
    };
  }, [foreground]);
  return now;
}
