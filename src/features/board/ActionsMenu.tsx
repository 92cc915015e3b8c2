import { observer } from 'mobx-react-lite';
import type { Workspace } from '../../core/board/layout';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { type MenuEntry, PopupMenu } from '../../ui/choices/PopupMenu';
import { confirm } from '../../ui/frames/confirm';
import { useNavigator } from '../../ui/navigation/page';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { createWorkspace, renameWorkspace } from './nameWorkspace';
import { useDashboard } from './useDashboard';
import { workspaceTitle } from './workspaceTitle';

/** The menu of actions on tiles and workspaces. */
export default observer(function ActionsMenu() {
  const dashboard = useDashboard();
  const { board, workspace, isCreating } = dashboard;
  const { access } = useApp();
  const navigator = useNavigator();

  const remove = ({ id }: Workspace, name: string) =>
    confirm(navigator, {
      title: translate('WorkspaceDeleteConfirm', name),
      confirmText: translate('Delete'),
      isDestructive: true,
      id: 'workspace.delete',
      run: () => dashboard.deleteWorkspace(id),
      errorText: (failure) => access.failureText(failure),
    });

  const tileActions = [
    {
      id: 'dashboard.actions.move',
      label: translate('DashboardEdit'),
      icon: 'qelvo-icon-move',
      isDisabled: !workspace,
      onPress: () => dashboard.startEditing(),
    },
    {
      id: 'dashboard.actions.add_widget',
      label: translate('Add widget'),
      icon: 'plus',
      isDisabled: !workspace,
      onPress: () => void import('./addTile').then(({ addTile }) => addTile(navigator)),
    },
  ];
  const workspaceActions: MenuEntry[] = [
    {
      id: 'dashboard.actions.new_workspace',
      label: translate(isCreating ? 'WorkspaceCreating' : 'WorkspaceNew'),
      icon: 'qci-widgets',
      isDisabled: isCreating,
      onPress: () => void createWorkspace(navigator, dashboard),
    },
  ];
  if (workspace) {
    const title = workspaceTitle(workspace, board.workspaces);
    workspaceActions.push(
      {
        id: 'dashboard.actions.rename_workspace',
        label: translate('Rename'),
        icon: 'qci-widget-rename',
        isDisabled: isCreating,
        onPress: () => void renameWorkspace(navigator, dashboard, workspace.id, title),
      },
      {
        id: 'dashboard.actions.delete_workspace',
        label: translate('Delete'),
        icon: 'qelvo-icon-trash-can',
        isDisabled: isCreating,
        isDestructive: true,
        onPress: () => void remove(workspace, title),
      },
    );
  }
  return (
    <PopupMenu
      button={{
        kind: 'round',
        icon: 'qci-sliders',
        label: translate('Settings'),
        isDisabled: !board.isLoaded,
        id: 'dashboard.actions',
      }}
      label={translate('Settings')}
      groups={[tileActions, workspaceActions]}
      below={isCreating && <ProgressLine isBusy />}
    />
  );
});
