import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useRef } from 'react';
import { tellFailure } from '../../controls/tellFailure';
import { TimeoutFailure } from '../../core/api/errors';
import { translate } from '../../core/texts/translate';
import { useApp, useHub } from '../../ui/appContext';
import { PullToRefresh } from '../../ui/lists/PullToRefresh';
import { lazy } from '../../ui/navigation/lazy';
import { useNavigator } from '../../ui/navigation/page';
import { PageFrame } from '../../ui/navigation/PageFrame';
import { EmptyState } from '../../ui/states/EmptyState';
import { OfflineNote } from '../../ui/states/OfflineNote';
import { Skeleton } from '../../ui/states/Skeleton';
import { useDashboard } from '../useDashboard';
import { DashboardBar } from './DashboardBar';
import styles from './DashboardPage.module.css';
import { TileGrid } from './TileGrid';
import { createWorkspace } from './nameWorkspace';

const UpdateBanner = lazy(
  () => import('./UpdateBanner'),
  () => null,
);

const patience = 20_000;

/** The home's first page: the user's workspaces, one at a time. */
export default observer(function DashboardPage() {
  const dashboard = useDashboard();
  const { board, workspace, isList } = dashboard;
  const { notices } = useApp();
  const { lists } = useHub();
  const scroller = useRef<HTMLDivElement>(null);

  useEffect(() => {
    if (!board.isLoaded && !board.isLoading) void board.refresh();
    return () => dashboard.stopEditing();
  }, [dashboard, board]);

  const refresh = async () => {
    const late = new Promise((resolve) => setTimeout(resolve, patience, new TimeoutFailure(patience)));
    // The lists on the other tabs are brought up to date with it.
    const reload = Promise.all([board.reload(), lists.reloadOpened()]);
    const failure = await Promise.race([reload.then(([, ofLists]) => board.failure ?? ofLists), late]);
    if (failure) tellFailure(notices, failure, translate('Refresh'));
  };
  return (
    <PageFrame
      bar={
        <>
          <DashboardBar />
          <OfflineNote isShown={board.isLost} />
          <UpdateBanner />
        </>
      }
    >
      {/* Each begins at its top. */}
      <div
        key={`${workspace?.id} ${isList}`}
        ref={scroller}
        className={styles.scroller}
        data-board={!isList || undefined}
      >
        <PullToRefresh onRefresh={refresh} id="widgets.refresh">
          <Content scroller={scroller} />
        </PullToRefresh>
      </div>
    </PageFrame>
  );
});

const Content = observer(function Content({ scroller }: { scroller: RefObject<HTMLElement | null> }) {
  const dashboard = useDashboard();
  const { board, workspace, tiles } = dashboard;
  const navigator = useNavigator();
  // Until the cloud has sent the board, the tiles of the last time stand here without their readings.
  if (!board.isLoaded && !tiles.length)
    return board.isLost ? (
      <EmptyState
        icon="qelvo-icon-cloud-slash"
        title={translate('dashboardEmpty.loadFailed')}
        hint={translate('dashboardEmpty.loadFailedHint')}
      />
    ) : (
      <Skeleton kind="board" />
    );
  if (!workspace)
    return (
      <EmptyState
        icon="qci-widgets"
        title={translate('dashboardEmpty.noWorkspaces')}
        hint={translate('dashboardEmpty.noWorkspacesHint')}
        action={{
          id: 'dashboard.empty.createWorkspace',
          label: translate('dashboardEmpty.createWorkspace'),
          onPress: () => void createWorkspace(navigator, dashboard),
        }}
      />
    );
  if (!tiles.length)
    return (
      <EmptyState
        icon="assets/icons/grid.svg"
        title={translate('dashboardEmpty.noTiles')}
        hint={translate('dashboardEmpty.noTilesHint')}
        action={{
          id: 'dashboard.empty.addWidget',
          label: translate('Add widget'),
          onPress: () => void import('./addTile').then(({ addTile }) => addTile(navigator)),
        }}
      />
    );
  return <TileGrid scroller={scroller} />;
});
