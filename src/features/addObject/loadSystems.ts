import type { Lists } from '../../core/lists/lists';
import { wholeSystems } from '../../core/lists/wholeSystems';
import type { CloudObject } from '../../core/objects/cloudObject';
import { attempt } from '../../core/settings/storing';

const timeout = 4000;

/** The account's controllers; empty if they don't load in time. */
export async function loadSystems(lists: Lists): Promise<readonly CloudObject[]> {
  const systems = await attempt('AccountSystems: список систем не получен: ', () => wholeSystems(lists, timeout));
  return systems ?? [];
}
