import { computed, makeObservable, observableRef } from 'mobx';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds } from './feeds';
import { ListedObjects } from './listedObjects';
import type { ListKind } from './objectLists';

/** The systems of all objects of a kind, including those that no list shows. */
export class SystemStates {
  /** The systems and the other objects of the tree, by id. */
  private objectsById: ReadonlyMap<number, CloudObject> = new Map();

  constructor(feeds: Feeds, kind: ListKind) {
    makeObservable<SystemStates, 'objectsById'>(this, { objectsById: observableRef, controllers: computed });
    const objects = new ListedObjects();
    const feed = feeds.open({ domain: kind, tree: true }, (type, body) => {
      if (objects.apply(type, body)) this.objectsById = new Map(objects.all.map((object) => [object.id, object]));
    });
    // The stream has logged the failure and tries again.
    feed.load().catch(() => {});
  }

  get controllers(): readonly CloudObject[] {
    return [...this.objectsById.values()].filter(({ isSystem }) => isSystem);
  }

  systemOf(object: CloudObject): CloudObject | undefined {
    return this.objectsById.get(object.systemId ?? -1);
  }

  /**
   * Whether the object's system has lost its connection to the cloud. Until the systems have loaded, only systems in the
   * object's own list can count as offline.
   */
  isOffline(object: CloudObject): boolean {
    return !object.isSystem && (this.systemOf(object) ?? object).isSystemOffline;
  }
}
