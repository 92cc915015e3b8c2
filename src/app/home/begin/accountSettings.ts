import { reaction, when } from 'mobx';
import type { Services } from '../../../ui/services';

/** Repeats a failed load of the account's settings once the connection is back. A v3 server doesn't push them. */
export default function reloadSettings({ app, hub }: Services): void | (() => void) {
  const { access, connection } = app;
  const { userSettings } = hub;
  if (access.cabinet === 'old') return undefined;
  const loadAgain = () => void (userSettings.error && userSettings.load());
  let stopWaiting = () => {};
  const stopWatching = reaction(
    () => connection.isLost,
    (isLost) => {
      stopWaiting();
      // A request that was lost with the connection fails only some seconds after its return.
      if (!isLost) stopWaiting = when(() => userSettings.state !== 'loading', loadAgain);
    },
    { fireImmediately: true },
  );
  return () => {
    stopWatching();
    stopWaiting();
  };
}
