import { reaction } from 'mobx';
import { useContext, useEffect } from 'react';
import { ConnectionContext } from './appContext';

/** Calls each time the server can be reached again. */
export function useWhenConnected(goOn: () => void): void {
  const connection = useContext(ConnectionContext);
  useEffect(
    () =>
      reaction(
        () => connection.isLost,
        (isLost) => isLost || goOn(),
      ),
    [connection, goOn],
  );
}
