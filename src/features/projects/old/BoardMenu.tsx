import { observer } from 'mobx-react-lite';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { JsonMap } from '../../../core/json/json';
import type { NamedRecord } from '../../../core/lists/tables';
import { onMap } from '../../../core/projects/old/oldPlan';
import type { OldProject } from '../../../core/projects/old/oldProject';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { type MenuEntry, PopupMenu } from '../../../ui/choices/PopupMenu';
import { lazy } from '../../../ui/navigation/lazy';
import { useNavigator } from '../../../ui/navigation/page';
import { pickProject } from './pickProject';

const ProjectSettingsPage = lazy(() => import('./ProjectSettingsPage'));

/** Selects controllers and the devices connected to them. */
const devices: JsonMap = { is_hidden: false, local_id_object_type: [2, 0], local_id_object_group: [0, 1, 2] };

interface BoardMenuProps {
  browser: ProjectBrowser;
  project: OldProject;
  onFull?: () => void;
  onExitFull?: () => void;
  /** Starts placing a project on the map; undefined while no map is shown. */
  onPlace?: (project: NamedRecord) => void;
}

/** A menu to add elements, and to open the settings or the full screen. */
export const BoardMenu = observer(function BoardMenu(props: BoardMenuProps) {
  const { browser, project, onFull, onExitFull, onPlace } = props;
  const navigator = useNavigator();
  const isPlan = project.plan?.type !== onMap;
  const addDevices = async () => {
    const title = translate('Select devices');
    const chosenDevices = await pickRecord(navigator, { list: 'list', params: devices, title, isMultiple: true });
    if (chosenDevices?.length) project.addObjects(chosenDevices);
  };
  const addProject = async () => {
    const excludedIds = [project.id, ...project.projects.map(({ id }) => id)];
    const chosenProject = await pickProject(navigator, { excludedIds });
    if (!chosenProject) return;
    if (isPlan) project.addProject(chosenProject);
    else onPlace?.(chosenProject);
  };
  const entry = (id: string, label: string, icon: string, onPress: () => void): MenuEntry => ({
    id: `project.${id}`,
    label: translate(label),
    icon,
    onPress,
  });
  const addEntries: MenuEntry[] = [];
  if (isPlan) addEntries.push(entry('add.devices', 'Add devices', 'qci-equipment', () => void addDevices()));
  addEntries.push(entry('add.project', 'Add project', 'qci-projects', () => void addProject()));

  const openSettings = () => void navigator.push(ProjectSettingsPage, { browser, project });
  const viewEntries = [entry('settings', 'Project settings', 'qelvo-icon-gear', openSettings)];
  if (isPlan && onFull) viewEntries.push(entry('fullscreen', 'Full screen', 'assets/icons/fullScreen.svg', onFull));
  if (onExitFull)
    viewEntries.push(entry('exitFullscreen', 'Exit full screen', 'assets/icons/collapse.svg', onExitFull));
  return (
    <PopupMenu
      label={translate('More')}
      button={{ kind: 'round', icon: 'assets/icons/more.svg', label: translate('More'), id: 'project.menu' }}
      groups={isPlan || onPlace ? [addEntries, viewEntries] : [viewEntries]}
    />
  );
});
