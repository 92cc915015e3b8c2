import type { OldCabinetClient } from '../api/oldCabinet';
import { parseObjectRecord } from '../model/records/parse';
import type { ScriptReferenceRecord } from '../model/records/programmes';
import { holderOf, type ObjectHolder } from './objectHolder';
import type { ObjectStore } from './objectStore';

interface ReferenceServices {
  oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>;
  objects: Pick<ObjectStore, 'forHolders'>;
}

/** Lists name a user's own programme only by a reference; this finds the programme itself. */
export async function findReferenced(
  { oldCabinet, objects }: ReferenceServices,
  { systemId, targetLocalId }: ScriptReferenceRecord,
): Promise<ObjectHolder> {
  const askedAt = performance.now();
  const params = { id_system: systemId ?? null, local_id: targetLocalId ?? null };
  const json = await oldCabinet.legacyRequest('objects/get_object_by_local_id', { params, quiet: true });
  const holder = holderOf(objects, parseObjectRecord(json));
  holder.take(json, askedAt);
  return holder;
}
