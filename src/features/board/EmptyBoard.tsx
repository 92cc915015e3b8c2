import { observer } from 'mobx-react-lite';
import { moveText } from '../../controls/migration/moveText';
import { translate } from '../../core/texts/translate';
import { loadAndOpen } from '../../ui/navigation/loadAndOpen';
import { useNavigator } from '../../ui/navigation/page';
import { EmptyState } from '../../ui/states/EmptyState';
import { Skeleton } from '../../ui/states/Skeleton';
import { createWorkspace } from './nameWorkspace';
import type { TileMove } from './tileMove';
import { useDashboard } from './useDashboard';

/** Shown instead of tiles: offers to bring them over from the old cabinet, or to add the first one. */
export default observer(function EmptyBoard({ tileMove }: { tileMove: TileMove | null | undefined }) {
  const dashboard = useDashboard();
  const navigator = useNavigator();
  if (tileMove === undefined || (tileMove && !tileMove.migration.isLoaded)) return <Skeleton kind="board" />;
  if (tileMove?.phase === 'running')
    return (
      <EmptyState
        icon="qelvo-icon-rotate"
        title={moveText('widgets', 'running')}
        hint={moveText('widgets', tileMove.migration.hasCheckFailed ? 'checkingHint' : 'waitHint')}
      />
    );
  if (tileMove?.migration.isOffered || tileMove?.phase === 'starting') {
    const { migration } = tileMove;
    const offer = () =>
      loadAndOpen(
        navigator,
        () => import('../../controls/migration/sheets'),
        ({ offerMove }) => offerMove(navigator, migration),
      );
    return (
      <EmptyState
        icon="assets/icons/update_app.svg"
        title={moveText('widgets', 'offerTitle')}
        hint={moveText('widgets', 'offerHint')}
        action={{ label: moveText('widgets', 'move'), onPress: () => void offer(), id: 'dashboard.migration' }}
      />
    );
  }
  const { board, workspace } = dashboard;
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
  const hint = translate('dashboardEmpty.noTilesHint');
  // After a move from the old cabinet, the workspace that opens at each start can be an empty one.
  const seemsToLackTiles = workspace.id === board.firstWorkspace && board.tiles.some(({ object }) => object);
  return (
    <EmptyState
      icon="assets/icons/grid.svg"
      title={translate('dashboardEmpty.noTiles')}
      hint={seemsToLackTiles ? `${hint} ${translate('dashboardEmpty.otherTilesHint')}` : hint}
      action={{
        id: 'dashboard.empty.addWidget',
        label: translate('Add widget'),
        onPress: () =>
          void loadAndOpen(
            navigator,
            () => import('./addTile'),
            ({ addTile }) => addTile(navigator),
          ),
      }}
    />
  );
});
