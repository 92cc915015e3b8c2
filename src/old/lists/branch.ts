import { SystemRecord } from '../../core/model/old/records/systems';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';

/** Whether a device is joined to the controller above it: 'on' if more of its devices follow, 'end' for the last. */
export function branchOf(holder: ObjectHolder, siblings: readonly ObjectHolder[]): 'on' | 'end' | undefined {
  const { systemId } = holder.record;
  const index = siblings.indexOf(holder);
  const controllerIndex = siblings.findLastIndex(
    ({ record }, place) => place <= index && record instanceof SystemRecord,
  );
  const isBelow = siblings.slice(controllerIndex, index).every(({ record }) => record.systemId === systemId);
  if (controllerIndex < 0 || controllerIndex === index || !isBelow) return undefined;
  return siblings[index + 1]?.record.systemId === systemId ? 'on' : 'end';
}
