import { showObject } from '../../controls/showObject';
import type { ListKind } from '../../core/lists/objectLists';
import { allObjects } from '../../core/lists/wholeSystems';
import type { CloudObject } from '../../core/objects/cloudObject';
import { attempt } from '../../core/settings/storing';
import type { Services } from '../../ui/services';

const searchTime = 4000;
const retryPause = 800;

/**
 * Remembers the account's objects. The returned function opens the settings of the one added since, as the cloud
 * doesn't name it. A device that reports too late only joins the list.
 */
export function watchForNew({ hub, navigator }: Pick<Services, 'hub' | 'navigator'>, kind: ListKind) {
  const fetchObjects = () => attempt(`New ${kind}: `, () => allObjects(hub.lists, { kind }, searchTime));
  const initialObjects = fetchObjects();
  return async () => {
    const earlierObjects = await initialObjects;
    if (!earlierObjects) return;
    const knownIds = new Set(earlierObjects.map(({ id }) => id));
    const { top } = navigator;
    const currentPath = () => navigator.address?.split('?', 1)[0];
    const initialPath = currentPath();
    const deadline = Date.now() + searchTime;
    for (;;) {
      const newObjects = newest((await fetchObjects()) ?? [], knownIds);
      // Gives up if the user has moved on, or if somebody else has added an object too.
      if (navigator.top !== top || currentPath() !== initialPath || Date.now() > deadline || newObjects.length > 1)
        return;
      if (newObjects[0]) return showObject(navigator, newObjects[0], 'settings');
      await new Promise((resolve) => setTimeout(resolve, retryPause));
    }
  };
}

/** The new objects, except those that belong to another new object. */
function newest(objects: readonly CloudObject[], knownIds: ReadonlySet<number>): CloudObject[] {
  const newObjects = objects.filter(({ id }) => !knownIds.has(id));
  const isNew = (id: number | undefined, objectId: number) =>
    id !== objectId && newObjects.some((other) => other.id === id);
  return newObjects.filter(({ id, systemId, parentId }) => !isNew(systemId, id) && !isNew(parentId, id));
}
