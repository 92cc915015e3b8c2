import { observer } from 'mobx-react-lite';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { PopupMenu } from '../../ui/choices/PopupMenu';
import { lazy } from '../../ui/navigation/lazy';
import styles from './DashboardBar.module.css';
import { useDashboard } from './useDashboard';
import { workspaceTitle } from './workspaceTitle';

const ScaleSlider = lazy(
  () => import('./ScaleSlider'),
  () => <div className={styles.slider} />,
);

/** Selects the workspace, and its view as a board or list. */
export default observer(function ViewMenu() {
  const dashboard = useDashboard();
  const { settings } = useApp();
  const { board, workspace, isList } = dashboard;
  const { workspaces } = board;
  const workspaceEntries = workspaces.map((choice) => ({
    id: `dashboard.view.workspace.${choice.id}`,
    label: workspaceTitle(choice, workspaces),
    isSelected: choice.id === workspace?.id,
    onPress: () => dashboard.selectWorkspace(choice.id),
  }));
  const viewTypes = [
    { id: 'dashboard.view.grid', label: translate('Board'), icon: 'assets/icons/grid.svg', isList: false },
    { id: 'dashboard.view.list', label: translate('List'), icon: 'assets/icons/mainFormList.svg', isList: true },
  ];
  const showAs = (asList: boolean) => {
    if (asList === isList) return;
    dashboard.showAsList(asList);
    // The boards of the old cabinet use this setting.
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
        workspaces.length > 1 ? workspaceEntries : [],
        viewTypes.map((view) => ({
          ...view,
          isSelected: view.isList === isList,
          onPress: () => showAs(view.isList),
        })),
      ]}
      below={!isList && <ScaleSlider />}
    />
  );
});
