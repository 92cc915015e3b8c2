import { deviceNames } from '../core/catalog/binding/deviceNames';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { isRemovable } from '../core/model/removable';
import { programmeKind, typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { commandFailureText } from '../core/objects/commandResults';
import { translate } from '../core/texts/translate';
import { confirmInAlert } from '../ui/dialogs/confirmInDialog';
import { showAlert } from '../ui/dialogs/showAlert';
import { type Confirmation, confirm } from '../ui/frames/confirm';
import type { Services } from '../ui/services';

/** Deletes an object after a confirmation; resolves to whether it did. */
export async function askToDelete(services: Services, object: CloudObject, warning = usualWarning()): Promise<boolean> {
  if (!mayDelete(object)) return tellUndeletable(services);
  const { title, firstLine } = questionFor(object);
  const remove = () => services.hub.removal.deleteObject(object);
  return confirm(services.navigator, deletion(title, [firstLine, warning], remove));
}

/** Like `askToDelete`, for the selected objects of a list. Skips controllers, and what can't be deleted. */
export async function askToDeleteSelected(services: Services, objects: readonly CloudObject[]): Promise<boolean> {
  if (!objects.length) return false;
  const removableObjects = objects.filter((object) => mayDelete(object) && !object.isSystem);
  if (!removableObjects.length) return tellUndeletable(services);
  const names = [...deviceNames(removableObjects).values()].join('\n');
  const skippedNote = removableObjects.length < objects.length ? translate('lists.skippedDelete') : '';
  return confirmInAlert(
    services.navigator,
    deletion(translate('Delete object?'), [names, usualWarning(), skippedNote], () =>
      services.hub.removal.deleteObjects(removableObjects),
    ),
  );
}

const usualWarning = () => translate('Object deletion warning');

async function tellUndeletable({ navigator }: Services): Promise<false> {
  const actions = [{ id: 'close', label: translate('Close') }];
  await showAlert(navigator, { title: translate('Delete object?'), text: translate('lists.notDeletable'), actions });
  return false;
}

const deletion = (title: string, paragraphs: string[], remove: () => Promise<unknown>): Confirmation => ({
  title,
  message: paragraphs.filter(Boolean).join('\n\n'),
  confirmText: translate('Delete'),
  isDestructive: true,
  id: 'object.delete',
  run: async () => {
    await remove();
  },
  errorText: commandFailureText,
});

const mayDelete = (object: CloudObject) => isRemovable(object, catalogIfLoaded()?.types.get(object.type));

const questions = {
  system: { title: 'System deletion', firstLine: 'Delete system «{}»?' },
  program: { title: 'Program deletion', firstLine: 'Delete program «{}»?' },
  device: { title: 'Object deletion', firstLine: 'Delete device «{}»?' },
};

function questionFor(object: CloudObject): { title: string; firstLine: string } {
  const isProgram = typeCode(object.type).kind === programmeKind;
  const { title, firstLine } = questions[object.isSystem ? 'system' : isProgram ? 'program' : 'device'];
  const name = object.name.trim();
  return { title: translate(title), firstLine: name ? translate(firstLine, name) : translate('Delete object?') };
}
