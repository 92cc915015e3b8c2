import { useEffect, useState } from 'react';
import { useApp } from './appContext';

/** The present time, which moves on every half minute while the view is on show. */
export function useNow(): Date {
  const { foreground } = useApp();
  const [now, setNow] = useState(() => new Date());
  useEffect(() => foreground.every(30_000, () => setNow(new Date())), [foreground]);
  return now;
}
