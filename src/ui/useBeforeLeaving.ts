import { useEffect, useEffectEvent } from 'react';
import { useApp } from './appContext';

/** Sends what a view still holds back, when the view goes and when the app is put away. */
export function useBeforeLeaving(send: () => void, sendAtPause = send): void {
  const { foreground } = useApp();
  const sendNow = useEffectEvent(send);
  const pause = useEffectEvent(sendAtPause);
  useEffect(() => {
    const stopListening = foreground.beforePause(() => pause());
    return () => {
      stopListening();
      sendNow();
    };
  }, [foreground]);
}
