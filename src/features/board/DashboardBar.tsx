import { observer } from 'mobx-react-lite';
import { showFailure } from '../../controls/showFailure';
import type { Migration } from '../../core/migration/migration';
import { translate } from '../../core/texts/translate';
import { useApp } from '../../ui/appContext';
import { Button } from '../../ui/basics/Button';
import { TitleBar } from '../../ui/frames/TitleBar';
import { lazy } from '../../ui/navigation/lazy';
import { useBack } from '../../ui/navigation/page';
import styles from './DashboardBar.module.css';
import { useDashboard } from './useDashboard';
import { workspaceTitle } from './workspaceTitle';

const nothing = () => null;

// Lazy-loaded, so that the first tile doesn't wait for these.
const CloudMark = lazy(() => import('./CloudMark'), nothing);
const SearchButton = lazy(() => import('../../controls/SearchButton'), nothing);
const MigrationChips = lazy(() => import('../../controls/migration/MigrationChips'), nothing);

const ActionsMenu = lazy(
  () => import('./ActionsMenu'),
  () => <Button kind="round" icon="qci-sliders" label={translate('Settings')} />,
);
const ViewMenu = lazy(
  () => import('./ViewMenu'),
  () => <Button kind="round" icon="assets/icons/mainFormList.svg" label={translate('Widgets view')} />,
);

/** The title bar: the workspace's name, its actions and its view menu. */
export const DashboardBar = observer(function DashboardBar({ migration }: { migration?: Migration }) {
  const { board, workspace, isEditing } = useDashboard();
  const title = workspace && board.workspaces.length > 1 && workspaceTitle(workspace, board.workspaces);
  return (
    <div className={styles.bar}>
      <TitleBar
        title={<h1 className={styles.title}>{title}</h1>}
        leading={isEditing ? <SaveButton /> : <ActionsMenu />}
        action={
          !isEditing && (
            <>
              <CloudMark />
              {migration && <MigrationChips migration={migration} id="dashboard.migration" />}
              <ViewMenu />
              <SearchButton id="dashboard.search" />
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
  const save = () => dashboard.save().catch((failure: unknown) => showFailure(notices, failure));
  useBack(() => dashboard.stopEditing());
  return (
    <Button
      kind="pill"
      label={translate('Save')}
      className={styles.save}
      isBusy={dashboard.isSaving}
      onPress={() => void save()}
      id="dashboard.actions"
    />
  );
});
