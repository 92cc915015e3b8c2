import type { JsonMap } from '../json/json';
import type { CloudObject } from '../objects/cloudObject';
import type { ObjectStore } from '../objects/objectStore';
import type { Feeds } from './feeds';
import { LiveList } from './liveList';
import { RecordContent } from './recordContent';

export type ObjectOpener = Pick<ObjectStore, 'openObject' | 'closeObject'>;

/** A board whose objects accept commands. Its events keep them current, so none has a stream of its own. */
export abstract class ObjectBoard extends LiveList<CloudObject> {
  protected readonly content: RecordContent;
  private readonly openedObjects = new Set<CloudObject>();

  constructor(
    feeds: Feeds,
    protected readonly store: ObjectOpener,
    sections: readonly string[],
  ) {
    super(feeds, {}, Infinity);
    this.content = new RecordContent(sections);
  }

  override close(): void {
    super.close();
    for (const object of this.openedObjects) this.store.closeObject(object);
    this.openedObjects.clear();
  }

  /** Publishes the changes. */
  protected abstract arrange(type: string, body: JsonMap): void;

  /** Also for changes that the cloud has accepted but not reported yet. */
  override apply(type: string, body: JsonMap): void {
    if (!this.content.apply(type, body)) return;
    this.updateOpened();
    this.arrange(type, body);
  }

  private updateOpened() {
    const currentObjects = new Set(this.content.objects);
    for (const object of this.openedObjects) {
      if (currentObjects.has(object)) continue;
      this.store.closeObject(object);
      this.openedObjects.delete(object);
    }
    for (const object of currentObjects) {
      if (this.openedObjects.has(object)) continue;
      this.store.openObject(object, { subscribe: false });
      this.openedObjects.add(object);
      this.content.addRunningTo(object);
    }
  }
}
