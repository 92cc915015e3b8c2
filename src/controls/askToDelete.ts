import { typeTitle } from '../core/catalog/binding/facts';
import { catalogIfLoaded } from '../core/catalog/catalog';
import { isRemovable } from '../core/model/removable';
import { programmeKind, typeCode } from '../core/model/typeCode';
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
  const allObjects = [objects].flat() as readonly CloudObject[];
  if (!allObjects.length) return false;
  const removableObjects = allObjects.filter((object) => mayDelete(object) && !(isList && object.isSystem));
  if (!removableObjects.length) {
    const actions = [{ id: 'close', label: translate('Close') }];
    await showAlert(navigator, { title: translate('Delete object?'), text: translate('lists.notDeletable'), actions });
    return false;
  }
  const warnings = [
    warning,
    ...(removableObjects.length < allObjects.length ? [translate('lists.skippedDelete')] : []),
  ];
  const names = removableObjects.map((object) => object.name.trim() || typeTitle(object)).join('\n');
  const question = isList
    ? { title: translate('Delete object?'), firstLine: names }
    : questionFor(removableObjects[0]!);
  return confirm(navigator, {
    title: question.title,
    message: [question.firstLine, ...warnings].filter(Boolean).join('\n\n'),
    confirmText: translate('Delete'),
    isDestructive: true,
    id: 'object.delete',
    run: async () => {
      await (isList ? hub.removal.deleteObjects(removableObjects) : hub.removal.deleteObject(removableObjects[0]!));
    },
    errorText: commandFailureText,
  });
}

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
