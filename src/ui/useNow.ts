import { useEffect, useState } from 'react';
import { useApp } from './appContext';

const updateInterval = 30_000;

/** The current time, updated every 30 seconds while the view is shown. The view has to be an observer. */
export function useNow(): Date {
  const { foreground } = useApp();
  const { isActive } = foreground;
  const [now, setNow] = useState(() => new Date());
  // Subscribes again when the app returns, since without a connection `poll` itself would wait for 30 seconds.
  useEffect(() => foreground.poll(updateInterval, () => setNow(new Date())), [foreground, isActive]);
  return now;
}
