import type { Dashboard } from '../../core/board/dashboard';
import { lazy } from '../../ui/navigation/lazy';
import type { AppNavigator } from '../../ui/navigation/navigator';

const WorkspaceNamePage = lazy(() => import('./WorkspaceNamePage'));

export const createWorkspace = (navigator: AppNavigator, dashboard: Dashboard) =>
  navigator.push(WorkspaceNamePage, { onSave: (name) => dashboard.createWorkspace(name) });

export const renameWorkspace = (navigator: AppNavigator, dashboard: Dashboard, id: number, name: string) =>
  navigator.push(WorkspaceNamePage, { name, onSave: (newName) => dashboard.renameWorkspace(id, newName) });
