import { reaction, when } from 'mobx';
import type { Services } from '../../../ui/services';

/**
 * Repeats a failed load of the account's settings once the connection is back. A v3 server doesn't push them: they are
 * also loaded whenever the app comes back.
 */
export default function reloadSettings({ app, hub }: Services): void | (() => void) {
  const { access, connection, foreground, newCabinet } = app;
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
  const stopRefreshing = reaction(
    () => foreground.isActive,
    (isActive) => void (isActive && newCabinet.version === 'v3' && userSettings.load()),
  );
  return () => {
    stopWatching();
    stopWaiting();
    stopRefreshing();
  };
}
