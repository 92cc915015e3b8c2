import { reaction } from 'mobx';
import type { Services } from '../../../ui/services';

/** Repeats a failed load of the account's settings once the connection is back. A v3 server doesn't push them. */
export default function reloadSettings({ app, hub }: Services): void | (() => void) {
  const { access, connection } = app;
  if (access.cabinet === 'old') return undefined;
  return reaction(
    () => connection.isLost,
    (isLost) => {
      if (!isLost && hub.userSettings.error) void hub.userSettings.load();
    },
    { fireImmediately: true },
  );
}
