import { observer } from 'mobx-react-lite';
import { tellFailure } from '../../controls/tellFailure';
import type { Migration } from '../../core/api/migration';
import type { Workspace } from '../../core/board/layout';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { confirm } from '../../ui/frames/confirm';
import { TitleBar } from '../../ui/frames/TitleBar';
import { lazy } from '../../ui/navigation/lazy';
import { useBack, useNavigator } from '../../ui/navigation/page';
import { ProgressLine } from '../../ui/states/ProgressLine';
import { useDashboard } from '../useDashboard';
import styles from './DashboardBar.module.css';
import { createWorkspace, renameWorkspace } from './nameWorkspace';
import { workspaceTitle } from './workspaceTitle';

const nothing = () => null;

// The first tile doesn't wait for what stands beside the title.
const CloudMark = lazy(() => import('./CloudMark'), nothing);
const SearchButton = lazy(() => import('../SearchButton'), nothing);
const MigrationChips = lazy(() => import('../../controls/migration/MigrationChips'), nothing);

const ScaleSlider = lazy(
  () => import('./ScaleSlider'),
  () => <div className={styles.slider} />,
);

/** Names the workspace, and opens the menus of what can be done with it and how it shows. */
export const DashboardBar = observer(function DashboardBar({ migration }: { migration?: Migration }) {
  const { board, workspace, isEditing } = useDashboard();
  const { workspaces } = board;
  return (
    <div className={styles.bar}>
      <TitleBar
        title={workspace && workspaces.length > 1 ? workspaceTitle(workspace, workspaces) : ''}
        back={isEditing ? <SaveButton /> : <ActionsMenu />}
        action={
          !isEditing && (
            <>
              <CloudMark />
              {migration && <MigrationChips migration={migration} id="dashboard.migration" />}
              <SearchButton id="dashboard.search" />
              <ViewMenu />
            </>
          )
        }
      />
    </div>
  );
});

const SaveButton = observer(function SaveButton() {
  const dashboard = useDashboard();
  const { notices } = useApp();
  const save = () => dashboard.save().catch((failure: unknown) => tellFailure(notices, failure));
  useBack(() => dashboard.stopEditing());
  return (
    <Button
      kind="pill"
      label={translate('Save')}
      isSelected
      isBusy={dashboard.isSaving}
      onPress={() => void save()}
      id="dashboard.actions"
    />
  );
});

const ActionsMenu = observer(function ActionsMenu() {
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

  const title = workspace && workspaceTitle(workspace, board.workspaces);
  const ofTiles = [
    {
      id: 'dashboard.actions.move',
      label: translate('DashboardEdit'),
      icon: 'qelvo-icon-move',
      isDisabled: !workspace,
      onPress: () => dashboard.edit(),
    },
    {
      id: 'dashboard.actions.add_widget',
      label: translate('Add widget'),
      icon: 'plus',
      isDisabled: !workspace,
      onPress: () => void import('./addTile').then(({ addTile }) => addTile(navigator)),
    },
  ];
  const ofWorkspaces = [
    {
      id: 'dashboard.actions.new_workspace',
      label: translate(isCreating ? 'WorkspaceCreating' : 'WorkspaceNew'),
      icon: 'qci-widgets',
      isDisabled: isCreating,
      onPress: () => void createWorkspace(navigator, dashboard),
    },
  ];
  const ofThisWorkspace = workspace && [
    {
      id: 'dashboard.actions.rename_workspace',
      label: translate('Rename'),
      icon: 'qci-widget-rename',
      isDisabled: isCreating,
      onPress: () => void renameWorkspace(navigator, dashboard, workspace.id, title!),
    },
    {
      id: 'dashboard.actions.delete_workspace',
      label: translate('Delete'),
      icon: 'qelvo-icon-trash-can',
      isDisabled: isCreating,
      isDestructive: true,
      onPress: () => void remove(workspace, title!),
    },
  ];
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
      groups={[ofTiles, [...ofWorkspaces, ...(ofThisWorkspace ?? [])]]}
      below={isCreating && <ProgressLine isBusy />}
    />
  );
});

const ViewMenu = observer(function ViewMenu() {
  const dashboard = useDashboard();
  const { settings } = useApp();
  const { board, workspace, isList } = dashboard;
  const { workspaces } = board;
  const choices = workspaces.map((one) => ({
    id: `dashboard.view.workspace.${one.id}`,
    label: workspaceTitle(one, workspaces),
    isSelected: one.id === workspace?.id,
    onPress: () => dashboard.selectWorkspace(one.id),
  }));
  const views = [
    { id: 'dashboard.view.grid', label: translate('Board'), icon: 'assets/icons/grid.svg', isList: false },
    { id: 'dashboard.view.list', label: translate('List'), icon: 'assets/icons/mainFormList.svg', isList: true },
  ];
  const show = (asList: boolean) => {
    if (asList === isList) return;
    dashboard.showAsList(asList);
    // The boards of the old cabinet go by it.
    void settings.change({ lineWidgetsMode: asList });
  };
  return (
    <PopupMenu
      button={{
        kind: 'round',
        icon: isList ? 'assets/icons/mainFormList.svg' : 'assets/icons/grid.svg',
        label: translate('Widgets view'),
        isDisabled: !board.isLoaded,
        id: 'dashboard.view',
      }}
      label={translate('Widgets view')}
      groups={[
        workspaces.length > 1 ? choices : [],
        views.map((view) => ({
          ...view,
          isSelected: view.isList === isList,
          onPress: () => show(view.isList),
        })),
      ]}
      below={!isList && <ScaleSlider />}
    />
  );
});
