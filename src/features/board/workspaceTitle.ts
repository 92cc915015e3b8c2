import type { Workspace } from '../../core/board/layout';
import { translate } from '../../core/texts/translate';

/** The workspace's name; without one, its number. */
export const workspaceTitle = ({ id, name }: Workspace, workspaces: readonly Workspace[]) =>
  name || `${translate('Desktop')} ${workspaces.findIndex((other) => other.id === id) + 1}`;
