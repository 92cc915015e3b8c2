import type { Workspace } from '../../core/board/layout';
import { translate } from '../../core/texts/translate';

/** A workspace without a name is known by its place. */
export const workspaceTitle = ({ id, name }: Workspace, workspaces: readonly Workspace[]) =>
  name || `${translate('Desktop')} ${workspaces.findIndex((other) => other.id === id) + 1}`;
