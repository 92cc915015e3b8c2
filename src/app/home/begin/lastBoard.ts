import { when } from 'mobx';
import type { Services } from '../../../ui/services';

/** Saves the board that the next start shows until the cloud answers. Demo accounts leave nothing behind. */
export default function saveLastBoard({ app, hub }: Services): (() => void) | void {
  const { access, session, lastBoard, foreground } = app;
  if (access.cabinet === 'old' || session.isDemo) return undefined;
  const saveOutline = () => {
    const { outline } = hub.dashboard;
    // Without a token, the account is being signed out.
    if (outline && access.token) void lastBoard.keep(outline);
  };
  const stopWaiting = when(() => hub.dashboard.board.isLoaded, saveOutline);
  const stopFollowing = foreground.beforePause(saveOutline);
  return () => {
    stopWaiting();
    stopFollowing();
  };
}
