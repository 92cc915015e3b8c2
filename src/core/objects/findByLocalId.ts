import { parseObjectRecord } from '../model/records/parse';
import { holderOf, type ObjectHolder } from './objectHolder';
import type { ObjectStore } from './objectStore';

/** Finds an object of the old cabinet by its number within its controller. The caller tells the user of a failure. */
export async function findByLocalId(
  objects: Pick<ObjectStore, 'forHolders'>,
  systemId: number | undefined,
  localId: number | undefined,
): Promise<ObjectHolder> {
  const askedAt = performance.now();
  const json = await objects.forHolders.oldCabinet.getObjectByLocalId(systemId, localId, { quiet: true });
  const holder = holderOf(objects, parseObjectRecord(json));
  holder.applySnapshot(json, askedAt);
  return holder;
}
