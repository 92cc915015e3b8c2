import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { lazy } from '../../../ui/navigation/lazy';
import type { AppNavigator } from '../../../ui/navigation/navigator';

const ProjectSettingsPage = lazy(() => import('./ProjectSettingsPage'));

/** Creates a project and opens it. If a project is open, only returns to the list. */
export async function addProject(navigator: AppNavigator, browser: ProjectBrowser): Promise<void> {
  if (browser.openProject) return browser.show();
  const project = await navigator.push(ProjectSettingsPage, { browser });
  if (project) browser.show(project);
}
