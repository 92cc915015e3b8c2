import { deviceNames } from '../../core/catalog/binding/deviceNames';
import { controllerNames } from '../../core/catalog/binding/facts';
import { objectStatus } from '../../core/catalog/binding/status';
import type { CloudObject } from '../../core/objects/cloudObject';

const severities = [
  { key: 'alarm', label: 'app.attentionAlarm' },
  { key: 'other', label: 'app.attentionOther' },
  { key: 'offline', label: 'app.attentionOffline' },
] as const;

export interface AttentionGroup {
  key: (typeof severities)[number]['key'];
  /** A key of the catalog's texts. */
  label: string;
  count: number;
  /** The controllers of the group's objects, without names if the whole list belongs to one. */
  systems: { id: number; name?: string; members: readonly CloudObject[] }[];
}

/** The id of an object's controller; for a controller, its own id. */
const systemKey = ({ id, systemId }: CloudObject) => systemId ?? id;

/**
 * Groups objects by severity, then by controller.
 * @param allObjects also the hidden ones, so that hiding objects doesn't reorder the controllers
 */
export function attentionGroups(
  shownObjects: readonly CloudObject[],
  allObjects: readonly CloudObject[],
): AttentionGroup[] {
  const systemIds = [...new Set(allObjects.map(systemKey))];
  // The related objects include the controllers.
  const relatedObjects = systemIds.length > 1 ? allObjects[0]!.relatedObjects : [];
  const systemNames = controllerNames(relatedObjects.filter(({ id }) => systemIds.includes(id)));
  return severities
    .map(({ key, label }) => {
      const objects = shownObjects.filter((object) => groupOf(object) === key);
      const membersById = new Map(systemIds.map((id): [number, CloudObject[]] => [id, []]));
      for (const object of objects) membersById.get(systemKey(object))?.push(object);
      const systems = Array.from(membersById, ([id, members]) => ({ id, name: systemNames.get(id), members }));
      return { key, label, count: objects.length, systems: systems.filter(({ members }) => members.length > 0) };
    })
    .filter(({ count }) => count > 0);
}

/** Display names of all objects, by id. Those with equal names on one controller show where they are connected. */
export function namesOf(objects: readonly CloudObject[]): ReadonlyMap<number, string> {
  const systemIds = new Set(objects.map(systemKey));
  return new Map(
    [...systemIds].flatMap((id) => [...deviceNames(objects.filter((object) => systemKey(object) === id))]),
  );
}

function groupOf(object: CloudObject): AttentionGroup['key'] {
  const { name, tone } = objectStatus(object);
  if (name === 'noConnection') return 'offline';
  return tone === 'danger' ? 'alarm' : 'other';
}
