import { useEffect, useEffectEvent } from 'react';
import { useApp } from './appContext';

/** Sends what a view still holds back, when the view goes, and when the app is put away or the page is covered. */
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
