import { reaction } from 'mobx';
import { useContext, useEffect, useEffectEvent, useRef } from 'react';
import { ConnectionContext } from './appContext';

/** Calls each time the server can be reached again; a covered page that has seen it go hears that once it is shown. */
export function useWhenConnected(goOn: () => void): void {
  const connection = useContext(ConnectionContext);
  const wasLost = useRef(false);
  const tell = useEffectEvent(goOn);
  useEffect(
    () =>
      reaction(
        () => connection.isLost,
        (isLost) => {
          const isBack = wasLost.current && !isLost;
          wasLost.current = isLost;
          if (isBack) tell();
        },
        { fireImmediately: true },
      ),
    [connection],
  );
}
