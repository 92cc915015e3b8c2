import { useEffect, useEffectEvent } from 'react';
import { useApp } from './appContext';
import { useIsCovered } from './navigation/page';

/** Sends what a view still holds back, when the view goes, and when the app is put away or the page is covered. */
export function useBeforeLeaving(send: () => void, sendAtPause = send): void {
  const { foreground } = useApp();
  const isCovered = useIsCovered();
  const sendNow = useEffectEvent(send);
  const pause = useEffectEvent(sendAtPause);
  useEffect(() => {
    const stopListening = foreground.beforePause(() => pause());
    return () => {
      stopListening();
      if (isCovered()) pause();
      else sendNow();
    };
  }, [foreground, isCovered]);
}
