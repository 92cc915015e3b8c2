import { showRefusal } from '../../../core/api/showRefusal';
import type { NamedRecord } from '../../../core/lists/tables';
import type { ProjectBrowser } from '../../../core/projects/old/projectBrowser';
import { translate } from '../../../core/texts/translate';
import { showActions } from '../../../ui/dialogs/showActions';
import type { Services } from '../../../ui/services';

/** Asks whether to delete a project. Returns whether it was deleted; a notice tells why not. */
export async function removeProject(
  { app, navigator }: Services,
  browser: ProjectBrowser,
  { id, name }: Pick<NamedRecord, 'id' | 'name'>,
): Promise<boolean> {
  const isConfirmed = await showActions(navigator, {
    title: translate('Remove project?'),
    text: name,
    actions: [{ id: 'project.remove.confirm', label: translate('Remove'), isDestructive: true }],
    cancelLabel: translate('Cancel'),
  });
  if (!isConfirmed) return false;
  try {
    await browser.delete(id);
    return true;
  } catch (failure) {
    showRefusal(app.notices, failure);
    return false;
  }
}
