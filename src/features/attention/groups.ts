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
  systems: { id: number; name?: string; members: readonly CloudObject[] }[];
}

/** The id of an object's controller; for a controller, its own id. */
export const systemKey = ({ id, systemId }: CloudObject) => systemId ?? id;

/**
 * Groups objects by severity, then by controller.
 * @param all also the hidden ones, so that hiding objects doesn't reorder the controllers
 */
export function attentionGroups(shown: readonly CloudObject[], all: readonly CloudObject[]): AttentionGroup[] {
  const order = [...new Set(all.map(systemKey))];
  // The related objects include the controllers.
  const names = controllerNames((all[0]?.relatedObjects ?? []).filter(({ id }) => order.includes(id)));
  return severities
    .map(({ key, label }) => {
      const own = shown.filter((object) => groupOf(object) === key);
      const bySystem = new Map<number, CloudObject[]>();
      for (const object of own) {
        const members = bySystem.get(systemKey(object));
        if (members) members.push(object);
        else bySystem.set(systemKey(object), [object]);
      }
      const systems = order.flatMap((id) => {
        const members = bySystem.get(id);
        return members ? { id, name: names.get(id), members } : [];
      });
      return { key, label, count: own.length, systems };
    })
    .filter(({ count }) => count);
}

function groupOf(object: CloudObject): AttentionGroup['key'] {
  const { name, tone } = objectStatus(object);
  if (name === 'noConnection') return 'offline';
  return tone === 'danger' ? 'alarm' : 'other';
}
