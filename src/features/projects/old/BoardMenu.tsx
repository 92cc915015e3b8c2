import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { pickRecord } from '../../../controls/old/pickRecord';
import type { JsonMap } from '../../../core/json/json';
import type { NamedRecord } from '../../../core/lists/tables';
import { onMap } from '../../../core/projects/old/oldPlan';
import type { OldProject } from '../../../core/projects/old/oldProject';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { Button } from '../../../ui/basics/Button';
import { showActions } from '../../../ui/dialogs/showActions';
import { lazy } from '../../../ui/navigation/lazy';
import { useDoubleTapGuard, useNavigator } from '../../../ui/navigation/page';
import styles from './old.module.css';
import { pickProject } from './pickProject';

const ProjectSettingsPage = lazy(() => import('./ProjectSettingsPage'));

/** Selects controllers and the devices connected to them. */
const devices: JsonMap = { is_hidden: false, local_id_object_type: [2, 0], local_id_object_group: [0, 1, 2] };

interface BoardMenuProps {
  browser: ProjectBrowser;
  project: OldProject;
  /** Starts placing a project on the map; undefined while no map is shown. */
  onPlace?: (project: NamedRecord) => void;
}

/** A button that unfolds two others: to add elements, and to open the settings. */
export const BoardMenu = observer(function BoardMenu({ browser, project, onPlace }: BoardMenuProps) {
  const navigator = useNavigator();
  const [isOpen, setOpen] = useState(false);
  useDoubleTapGuard(isOpen);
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
  const add = async () => {
    const projectAction = { id: 'project.add.project', label: translate('Project') };
    const devicesAction = { id: 'project.add.devices', label: translate('Devices') };
    const choice = await showActions(navigator, {
      title: translate('Add to project'),
      text: translate('Select what to add to current project'),
      actions: isPlan ? [projectAction, devicesAction] : [projectAction],
      cancelLabel: translate('Cancel'),
    });
    if (choice === devicesAction.id) await addDevices();
    if (choice === projectAction.id) await addProject();
  };
  const button = (id: string, label: string, icon: string, onPress: () => void) => (
    <Button kind="round" label={label} icon={`assets/icons/${icon}.svg`} onPress={onPress} id={`project.${id}`} />
  );
  return (
    <div className={styles.menu}>
      {isOpen && (isPlan || onPlace) && button('add', translate('Add to project'), 'add', () => void add())}
      {isOpen &&
        button('settings', translate('Project settings'), 'projects_setup', () => {
          void navigator.push(ProjectSettingsPage, { browser, project });
        })}
      {button('menu', translate(isOpen ? 'Close' : 'More'), isOpen ? 'projects_close' : 'projects_menu', () => {
        setOpen(!isOpen);
      })}
    </div>
  );
});
