import { refusalText } from '../../../core/api/showRefusal';
import type { NamedRecord } from '../../../core/lists/tables';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { confirm } from '../../../ui/frames/confirm';
import type { AppNavigator } from '../../../ui/navigation/navigator';

/** Asks for confirmation. Returns whether the project was deleted. */
export const removeProject = (
  navigator: AppNavigator,
  browser: ProjectBrowser,
  { id, name }: Pick<NamedRecord, 'id' | 'name'>,
): Promise<boolean> =>
  confirm(navigator, {
    title: translate('Remove project?'),
    message: name,
    confirmText: translate('Remove'),
    isDestructive: true,
    id: 'project.remove',
    run: () => browser.delete(id),
    errorText: refusalText,
  });
