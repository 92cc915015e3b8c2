import { showObject } from '../../controls/showObject';
import type { ProjectTile } from '../../core/projects/projectBoard';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';
import type { OpenProject } from './openProject';

const ProjectPage = lazy(() => import('./ProjectPage'));

/** Opens the object or project that an element stands for. */
export async function visitElement(
  navigator: AppNavigator,
  project: OpenProject,
  { objectId, object, projectId, name }: ProjectTile,
): Promise<void> {
  if (projectId !== undefined)
    await project.pauseDuring(navigator.push(ProjectPage, { id: projectId }, { title: name }));
  else if (objectId !== undefined) await showObject(navigator, object ?? { id: objectId });
}
