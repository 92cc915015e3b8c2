import { useEffect, useState } from 'react';
import { useApp } from './appContext';

/** The current time, updated every 30 seconds while the view is shown. The view has to be an observer. */
export function useNow(): Date {
  const { foreground } = useApp();
  const { isActive } = foreground;
  const [now, setNow] = useState(() => new Date());
  // `isActive` subscribes anew when the app returns: without a connection, `every` would wait for the next half minute.
  useEffect(() => foreground.every(30_000, () => setNow(new Date())), [foreground, isActive]);
  return now;
}
