import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { ConnectionContext } from './appContext';

/** Calls `onReconnect` each time the connection to the server is back; on a covered page, once the page is shown again. */
export function useWhenConnected(onReconnect: () => void): void {
  const connection = useContext(ConnectionContext);
  const wasLost = useRef(false);
  const reportReconnect = useEffectEvent(onReconnect);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stopFollowing = reaction(
      () => connection.isLost,
      (isLost) => {
        clearTimeout(timer);
        if (isLost) {
          wasLost.current = true;
        } else if (wasLost.current) {
          // Another retry may have cleared the failure and unmounted this view by then.
          timer = setTimeout(() => {
            wasLost.current = false;
            reportReconnect();
          });
        }
      },
      { fireImmediately: true },
    );
    return () => {
      stopFollowing();
      clearTimeout(timer);
    };
  }, [connection]);
}
