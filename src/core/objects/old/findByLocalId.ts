import { parseObjectRecord } from '../../model/old/records/parse';
import type { ObjectStore } from '../objectStore';
import { holderOf, type ObjectHolder } from './objectHolder';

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
