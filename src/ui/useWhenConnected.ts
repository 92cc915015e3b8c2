import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { ConnectionContext } from './appContext';

/** Calls `goOn` each time the connection to the server is back; on a covered page, once the page is shown again. */
export function useWhenConnected(goOn: () => void): void {
  const connection = useContext(ConnectionContext);
  const wasLost = useRef(false);
  const tell = useEffectEvent(goOn);
  useEffect(() => {
    let soon: ReturnType<typeof setTimeout> | undefined;
    const stop = reaction(
      () => connection.isLost,
      (isLost) => {
        clearTimeout(soon);
        if (isLost) wasLost.current = true;
        if (isLost || !wasLost.current) return;
        // Another retry may have cleared the failure and unmounted this view by then.
        soon = setTimeout(() => {
          wasLost.current = false;
          tell();
        });
      },
      { fireImmediately: true },
    );
    return () => {
      stop();
      clearTimeout(soon);
    };
  }, [connection]);
}
