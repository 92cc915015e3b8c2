import { useState } from 'react';
import { relatedObject } from '../../core/catalog/binding/values';
import type { JsonMap } from '../../core/json/json';
import type { CloudObject } from '../../core/objects/cloudObject';
import { useNavigator } from '../../ui/navigation/page';
import { pickObject } from '../picker/pickObject';
import type { KindProps } from './kind';

/** Lets the user choose objects for a setting. `find` returns them even before the cloud has sent them. */
export function useChoice(props: KindProps<'object' | 'objects'>) {
  const { object, control } = props;
  const navigator = useNavigator();
  const [picked, setPicked] = useState<readonly CloudObject[]>([]);

  const choose = async (): Promise<number[]> => {
    const question = {
      kind: control.group === 'programs' ? ('programs' as const) : ('devices' as const),
      filters: filtersFor(object, control),
      isMultiple: control.kind === 'objects',
    };
    const chosen = await (props.pickObject?.(question) ?? pickObject(navigator, question));
    if (chosen) setPicked([...chosen, ...picked]);
    return chosen?.map(({ id }) => id) ?? [];
  };
  const find = (id: number) => relatedObject(object, id) ?? picked.find((other) => other.id === id);
  return { choose, find };
}

export function filtersFor(object: CloudObject, control: KindProps<'object' | 'objects'>['control']): JsonMap {
  const { types, onlyUnblocked, presetField } = control;
  return {
    ...(types.length > 0 && { types: [...types] }),
    ...(object.systemId !== undefined && { system_ids: object.systemId }),
    ...(onlyUnblocked && { only_unblocked: 'true' }),
    ...(presetField && { preset_object_field: presetField, preset_object_id: String(object.id) }),
  };
}
