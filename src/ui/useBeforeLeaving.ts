import { useEffect, useEffectEvent } from 'react';
import { useApp } from './appContext';

/** Sends a view's pending changes when it unmounts, when its page is covered and when the app is hidden. */
export function useBeforeLeaving(send: () => void): void {
  const { foreground } = useApp();
  const sendNow = useEffectEvent(send);
  useEffect(() => {
    const stopListening = foreground.beforePause(() => sendNow());
    return () => {
      stopListening();
      sendNow();
    };
  }, [foreground]);
}
