import { SystemRecord } from '../../core/model/records/systems';
import type { ObjectHolder } from '../../core/objects/objectHolder';

/** Whether a device is joined to the controller above it: 'on' if more of its devices follow, 'end' for the last. */
export function branchOf(holder: ObjectHolder, siblings: readonly ObjectHolder[]): 'on' | 'end' | undefined {
  const { systemId } = holder.record;
  const at = siblings.indexOf(holder);
  const top = siblings.findLastIndex(({ record }, place) => place <= at && record instanceof SystemRecord);
  const isBelow = siblings.slice(top, at).every(({ record }) => record.systemId === systemId);
  if (top < 0 || top === at || !isBelow) return undefined;
  return siblings[at + 1]?.record.systemId === systemId ? 'on' : 'end';
}
