import { useState } from 'react';
import { relatedObject } from '../../core/catalog/binding/values';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { useNavigator } from '../../ui/navigation/page';
import { type ObjectQuestion, pickObject } from '../picker/pickObject';
import type { KindProps } from './kind';

/** Lets the user choose objects for a setting. `findObject` returns them even before the cloud has sent them. */
export function useChoice(props: KindProps<'object' | 'objects'>) {
  const { object, control } = props;
  const navigator = useNavigator();
  const [pickedObjects, setPickedObjects] = useState<readonly CloudObject[]>([]);

  const chooseObjects = async (): Promise<number[]> => {
    const question: ObjectQuestion = {
      kind: control.group === 'programs' ? 'programs' : 'devices',
      filters: filtersFor(object, control),
      isMultiple: control.kind === 'objects',
    };
    const chosenObjects = await (props.pickObject?.(question) ?? pickObject(navigator, question));
    if (chosenObjects) setPickedObjects([...chosenObjects, ...pickedObjects]);
    return chosenObjects?.map(({ id }) => id) ?? [];
  };
  const findObject = (id: number) => relatedObject(object, id) ?? pickedObjects.find((other) => other.id === id);
  return { chooseObjects, findObject };
}

export function filtersFor(object: CloudObject, control: KindProps<'object' | 'objects'>['control']): JsonMap {
  const { types, onlyUnblocked, presetField } = control;
  const filters: JsonMap = {};
  if (types.length > 0) filters.types = [...types];
  if (object.systemId !== undefined) filters.system_ids = object.systemId;
  if (onlyUnblocked) filters.only_unblocked = 'true';
  if (presetField) {
    filters.preset_object_field = presetField;
    filters.preset_object_id = String(object.id);
  }
  return filters;
}
