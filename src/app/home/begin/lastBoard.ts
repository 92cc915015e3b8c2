import { when } from 'mobx';
import type { Services } from '../../../ui/services';

/** Keeps what the next start shows before the cloud answers. A guest leaves nothing behind. */
export default function keepBoard({ app, hub }: Services): (() => void) | void {
  const { access, session, lastBoard, foreground } = app;
  if (access.cabinet === 'old' || session.isDemo) return undefined;
  const keep = () => {
    const { outline } = hub.dashboard;
    // The account may be leaving.
    if (outline && access.token) void lastBoard.keep(outline);
  };
  const stopWaiting = when(() => hub.dashboard.board.isLoaded, keep);
  const stopFollowing = foreground.beforePause(keep);
  return () => {
    stopWaiting();
    stopFollowing();
  };
}
