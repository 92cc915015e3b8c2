import { reaction } from 'mobx';
import type { Services } from '../../../ui/services';

/**
 * Saves the board and the count of attention, which the next start shows until the cloud answers. Demo accounts leave
 * nothing behind.
 */
export default function saveLastBoard({ app, hub }: Services): (() => void) | void {
  const { access, session, lastBoard, foreground } = app;
  if (access.cabinet === 'old' || session.isDemo) return undefined;
  const { dashboard, accountFeed } = hub;
  const saveOutline = () => {
    const { outline } = dashboard;
    // Without a token, the account is being signed out.
    if (outline && access.token) void lastBoard.keep({ ...outline, attention: accountFeed.attention });
  };
  const stopWatching = reaction(() => [dashboard.board.isLoaded, accountFeed.attention], saveOutline, {
    fireImmediately: true,
  });
  const stopFollowing = foreground.beforePause(saveOutline);
  return () => {
    stopWatching();
    stopFollowing();
  };
}
