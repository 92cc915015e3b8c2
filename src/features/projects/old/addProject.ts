import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { lazy } from '../../../ui/navigation/lazy';
import type { AppNavigator } from '../../../ui/navigation/navigator';

const ProjectSettingsPage = lazy(() => import('./ProjectSettingsPage'));

/** Lets the user create a project, and opens it. */
export async function addProject(navigator: AppNavigator, browser: ProjectBrowser): Promise<void> {
  const project = await navigator.push(ProjectSettingsPage, { browser });
  if (project) browser.show(project);
}
