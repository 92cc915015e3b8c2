import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react';
import { showFailure } from '../../controls/showFailure';
import { useLazyHolder } from '../../controls/useLazyHolder';
import { isRefusal, TimeoutFailure } from '../../core/api/errors';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { lazy } from '../../ui/navigation/lazy';
import { useHeading, useNavigator, usePage } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { DashboardBar } from './DashboardBar';
import styles from './DashboardPage.module.css';
import { TileGrid } from './TileGrid';
import type { TileMove } from './tileMove';
import { useDashboard } from './useDashboard';
import { workspaceTitle } from './workspaceTitle';

const nothing = () => null;
const UpdateBanner = lazy(() => import('./UpdateBanner'), nothing);
const BoardSkeleton = () => <Skeleton kind="board" />;
const EmptyBoard = lazy(() => import('./EmptyBoard'), BoardSkeleton);
// Loaded right after the first tiles, since it can't be fetched once the connection is lost.
const OfflineNote = lazy(async () => {
  const { OfflineNote } = await import('../../ui/states/OfflineNote');
  return { default: OfflineNote };
}, nothing);

const refreshTimeout = 20_000;

/** The home's first page: the user's workspaces, one at a time. */
export default observer(function DashboardPage({ label }: { label: string }) {
  const dashboard = useDashboard();
  const { board, workspace, isList, isEmpty } = dashboard;
  const app = useApp();
  const { lists } = useHub();
  const navigator = useNavigator();
  const scroller = useRef<HTMLDivElement>(null);
  const tileMove = useLazyHolder(async () => {
    // Draws the first tiles before loading this, since few users have tiles to bring over.
    await new Promise((resolve) => setTimeout(resolve, 500));
    const { TileMove } = await import('./tileMove');
    return new TileMove(app, dashboard, navigator);
  });

  useHeading(workspace && board.workspaces.length > 1 ? workspaceTitle(workspace, board.workspaces) : label);
  const { isTop } = usePage();
  // Edit mode ends when the user switches tabs, but not when another page covers this one.
  const leave = useEffectEvent(() => isTop && dashboard.stopEditing());
  const load = useEffectEvent(async () => {
    await board.refresh();
    // Otherwise nothing would say why the tiles of the last run get no readings.
    if (isRefusal(board.failure) && !dashboard.isEmpty)
      showFailure(app.notices, board.failure, translate('dashboardEmpty.loadFailed'));
  });
  useEffect(() => {
    if (!board.isLoaded && !board.isLoading) void load();
    return () => void leave();
  }, [dashboard, board]);

  const refresh = async () => {
    const timeoutFailure = new Promise((resolve) =>
      setTimeout(resolve, refreshTimeout, new TimeoutFailure(refreshTimeout)),
    );
    // Also reloads the lists that other tabs have open.
    const reload = Promise.all([board.reload(), lists.reloadOpened()]);
    const failure = await Promise.race([reload.then(([, ofLists]) => board.failure ?? ofLists), timeoutFailure]);
    if (failure) showFailure(app.notices, failure, translate('Refresh'));
  };
  return (
    <PageFrame
      isWide
      bar={
        <>
          <DashboardBar migration={tileMove?.migration} />
          <OfflineNote isShown={board.isLost} />
          <UpdateBanner />
        </>
      }
    >
      {/* The key makes each workspace and view start at the top. */}
      <div
        key={`${workspace?.id} ${isList}`}
        ref={scroller}
        className={styles.scroller}
        data-board={(!isList && !isEmpty) || undefined}
        data-sideways
      >
        <PullToRefresh onRefresh={refresh} id="widgets.refresh">
          <Content scroller={scroller} tileMove={tileMove} />
        </PullToRefresh>
      </div>
    </PageFrame>
  );
});

interface ContentProps {
  scroller: RefObject<HTMLElement | null>;
  tileMove: TileMove | null | undefined;
}

const Content = observer(function Content({ scroller, tileMove }: ContentProps) {
  const dashboard = useDashboard();
  const { board, workspace, isEmpty } = dashboard;
  const { access } = useApp();
  // Until the cloud has sent the board, the tiles of the last run are shown without readings.
  if (!board.isLoaded && isEmpty) {
    const { isLost, failure } = board;
    // After other failures, the board is soon requested again.
    if (!isLost && !isRefusal(failure)) return <BoardSkeleton />;
    return (
      <EmptyState
        icon="qelvo-icon-cloud-slash"
        title={translate('dashboardEmpty.loadFailed')}
        hint={isLost ? translate('dashboardEmpty.loadFailedHint') : access.failureText(failure)}
        onRetry={isLost ? undefined : () => void board.refresh()}
      />
    );
  }
  if (!workspace || isEmpty) return <EmptyBoard tileMove={tileMove} />;
  return <TileGrid scroller={scroller} />;
});
