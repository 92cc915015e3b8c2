import { useEffect } from 'react';
import { useApp } from '../appContext';

/** Turns the phone's screen to landscape while the page is shown. */
export function useLandscape(): void {
  const { platform } = useApp();
  useEffect(() => {
    platform.requestOrientation('landscape');
    return () => platform.requestOrientation('portrait');
  }, [platform]);
}
