import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { ConnectionContext } from './appContext';

/** Calls each time the server can be reached again; a covered page that has seen it go hears that once it is shown. */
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
        // Whoever asks for the same by then takes the failure, and with it this view, away.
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
