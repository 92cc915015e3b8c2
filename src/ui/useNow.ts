import { useEffect, useState } from 'react';
import { useApp } from './appContext';

/** The current time, updated every 30 seconds while the view is shown. The view has to be an observer. */
export function useNow(): Date {
  const { foreground } = useApp();
  const { isActive } = foreground;
  const [now, setNow] = useState(() => new Date());
  // Subscribes again when the app returns, since without a connection `every` itself would wait for 30 seconds.
  useEffect(() => foreground.poll(30_000, () => setNow(new Date())), [foreground, isActive]);
  return now;
}
