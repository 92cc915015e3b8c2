import { typeTitle } from '../core/catalog/binding/facts';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { isRemovable } from '../core/model/removable';
import { typeCode } from '../core/model/typeCode';
import type { CloudObject } from '../core/objects/cloudObject';
import { commandFailureText } from '../core/objects/commandResults';
import { translate } from '../core/texts/translate';
import { showAlert } from '../ui/dialogs/showAlert';
import { confirm } from '../ui/frames/confirm';
import type { Services } from '../ui/services';

/**
 * Deletes objects after a confirmation; resolves to whether it did. Skips undeletable objects, and controllers in a
 * list.
 */
export async function askToDelete(
  { hub, navigator }: Services,
  objects: CloudObject | readonly CloudObject[],
  warning = translate('Object deletion warning'),
): Promise<boolean> {
  const isList = Array.isArray(objects);
  const asked = [objects].flat() as readonly CloudObject[];
  if (!asked.length) return false;
  const removable = asked.filter((object) => mayDelete(object) && !(isList && object.isSystem));
  if (!removable.length) {
    const actions = [{ id: 'close', label: translate('Close') }];
    await showAlert(navigator, { title: translate('Delete object?'), text: translate('lists.notDeletable'), actions });
    return false;
  }
  const notes = [warning, ...(removable.length < asked.length ? [translate('lists.skippedDelete')] : [])];
  const names = removable.map((object) => object.name.trim() || typeTitle(object)).join('\n');
  const question = isList ? { title: translate('Delete object?'), first: names } : questionFor(removable[0]!);
  return confirm(navigator, {
    title: question.title,
    message: [question.first, ...notes].filter(Boolean).join('\n\n'),
    confirmText: translate('Delete'),
    isDestructive: true,
    id: 'object.delete',
    run: async () => {
      await (isList ? hub.removal.deleteObjects(removable) : hub.removal.deleteObject(removable[0]!));
    },
    errorText: commandFailureText,
  });
}

const mayDelete = (object: CloudObject) => isRemovable(object, catalogIfLoaded()?.types.get(object.type));

const questions = {
  system: { title: 'System deletion', first: 'Delete system «{}»?' },
  program: { title: 'Program deletion', first: 'Delete program «{}»?' },
  device: { title: 'Object deletion', first: 'Delete device «{}»?' },
};

function questionFor(object: CloudObject): { title: string; first: string } {
  const isProgram = typeCode(object.type).kind === 2;
  const { title, first } = questions[object.isSystem ? 'system' : isProgram ? 'program' : 'device'];
  const name = object.name.trim();
  return { title: translate(title), first: name ? translate(first, name) : translate('Delete object?') };
}
