import { showObject } from '../../controls/showObject';
import type { ListKind } from '../../core/lists/objectLists';
import { allObjects } from '../../core/lists/wholeSystems';
import type { CloudObject } from '../../core/objects/cloudObject';
import { attempt } from '../../core/settings/storing';
import type { Services } from '../../ui/services';

const timeout = 4000;
const pause = 800;

/**
 * Remembers the account's objects. The returned function opens the settings of the one added since, as the cloud
 * doesn't name it. A device that reports too late only joins the list.
 */
export function watchForNew({ hub, navigator }: Pick<Services, 'hub' | 'navigator'>, kind: ListKind) {
  const list = () => attempt(`New ${kind}: `, () => allObjects(hub.lists, { kind }, timeout));
  const noted = list();
  return async () => {
    const before = await noted;
    if (!before) return;
    const known = new Set(before.map(({ id }) => id));
    const { top } = navigator;
    const page = () => navigator.address?.split('?', 1)[0];
    const from = page();
    const end = Date.now() + timeout;
    for (;;) {
      const found = newest((await list()) ?? [], known);
      // Gives up if the user has moved on, or if somebody else has added an object too.
      if (navigator.top !== top || page() !== from || Date.now() > end || found.length > 1) return;
      if (found[0]) return showObject(navigator, found[0], 'settings');
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  };
}

/** The new objects, except those that belong to another new object. */
function newest(objects: readonly CloudObject[], known: ReadonlySet<number>): CloudObject[] {
  const found = objects.filter(({ id }) => !known.has(id));
  const isNew = (id: number | undefined, own: number) => id !== own && found.some((other) => other.id === id);
  return found.filter(({ id, systemId, parentId }) => !isNew(systemId, id) && !isNew(parentId, id));
}
