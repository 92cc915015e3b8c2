import { parseObjectRecord } from '../model/records/parse';
import { holderOf, type ObjectHolder } from './objectHolder';
import type { ObjectStore } from './objectStore';

/** An object of the old cabinet of which only the number within its controller is known. Whoever asks tells the failure. */
export async function findByLocalId(
  objects: Pick<ObjectStore, 'forHolders'>,
  systemId: number | undefined,
  localId: number | undefined,
): Promise<ObjectHolder> {
  const askedAt = performance.now();
  const json = await objects.forHolders.oldCabinet.getObjectByLocalId(systemId, localId, { quiet: true });
  const holder = holderOf(objects, parseObjectRecord(json));
  holder.take(json, askedAt);
  return holder;
}
