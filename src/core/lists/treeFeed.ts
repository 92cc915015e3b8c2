import { runInAction } from 'mobx';
import { isJsonMap, type Json } from '../json/json';
import { entriesInOrder } from '../json/order';
import type { ChannelEvent } from '../realtime/channel';
import type { IdList, ListRequest } from '../realtime/documents';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';

const listName = 'rows';

/** Delivers a tree of objects. The cloud sends all ids, but only top objects and those below opened ones are loaded. */
export class TreeFeed extends ChannelFeed {
  private readonly tree: IdList;
  /** Whether the children of each opened object have loaded. */
  private readonly openedObjects = new Map<number, boolean>();
  /** The top objects of the last "create". */
  private topIds: readonly number[] = [];

  constructor(session: LiveSession, request: ListRequest, apply: ApplyEvent) {
    super(session, cardFields, apply);
    this.tree = this.channel.openList(listName, request, true);
  }

  load(): Promise<void> {
    // Otherwise children that the cloud refuses would fail the whole tree. Open ones are requested again after it.
    for (const [id, isLoaded] of this.openedObjects) if (!isLoaded) this.openedObjects.delete(id);
    this.awaited = 'snapshot';
    this.channel.requestAgain(listName);
    return this.whenComplete();
  }

  async open(id: number): Promise<void> {
    this.openedObjects.set(id, this.openedObjects.get(id) ?? false);
    await this.whenComplete();
    this.openedObjects.set(id, true);
  }

  protected handleEvent({ type }: ChannelEvent): void {
    if (!type.startsWith('tree')) return;
    this.awaited &&= 'objects';
    this.refresh();
  }

  protected ids(): readonly number[] {
    return this.visibleIn(entriesInOrder(this.tree.systems).map(([, top]) => top));
  }

  /** The "create" has only the top objects. Those below opened ones follow as new objects, in the same action. */
  protected override reportSnapshot(arrivedIds: readonly number[]): void {
    this.topIds = this.topOf(arrivedIds);
    runInAction(() => {
      super.reportSnapshot(this.topIds);
      this.reportChanges(arrivedIds);
    });
  }

  protected reportChanges(arrivedIds: readonly number[]): void {
    // Only a "create" tells what is at the top. It can be a device that is shared without its controller.
    if (String(this.topOf(arrivedIds)) !== String(this.topIds)) return this.reportSnapshot(arrivedIds);
    const { added, removed } = this.setShown(arrivedIds);
    const updates = [
      ...removed.map((id) => ({ jsonpath: '', operation: 'delete', key: id })),
      ...entriesInOrder(this.copyOf(added)).map(([id, value]) => ({ jsonpath: '', operation: 'add', key: id, value })),
    ];
    if (updates.length) this.report('update', { updates });
  }

  /** The arrived objects that are at the top. */
  private topOf(arrivedIds: readonly number[]): number[] {
    const topIds = new Set(Object.values(this.tree.systems).map((node) => isJsonMap(node) && node.id));
    return arrivedIds.filter((id) => topIds.has(id));
  }

  private visibleIn(nodes: readonly Json[]): number[] {
    return nodes.flatMap((node) => {
      if (!isJsonMap(node) || typeof node.id !== 'number') return [];
      const { id, children } = node;
      return [id, ...(this.openedObjects.has(id) && Array.isArray(children) ? this.visibleIn(children) : [])];
    });
  }
}
