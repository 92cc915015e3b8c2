import { runInAction } from 'mobx';
import { isJsonMap, type Json } from '../json/json';
import { entriesInOrder } from '../json/order';
import type { ChannelEvent } from '../realtime/channel';
import type { IdList, ListRequest } from '../realtime/documents';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';

const listName = 'rows';

/** Delivers a tree of objects. The cloud sends the ids of all, but only those below opened ones are loaded. */
export class TreeFeed extends ChannelFeed {
  private readonly tree: IdList;
  private readonly opened = new Set<number>();

  constructor(session: LiveSession, request: ListRequest, apply: ApplyEvent) {
    super(session, cardFields, apply);
    this.tree = this.channel.openList(listName, request, true);
  }

  load(): Promise<void> {
    this.awaited = 'snapshot';
    this.channel.askAgain(listName);
    return this.whenWhole();
  }

  open(id: number): Promise<void> {
    this.opened.add(id);
    return this.whenWhole();
  }

  protected take({ type }: ChannelEvent): void {
    if (!type.startsWith('tree')) return;
    this.awaited &&= 'objects';
    this.refresh();
  }

  protected ids(): readonly number[] {
    return this.visibleIn(entriesInOrder(this.tree.systems).map(([, top]) => top));
  }

  /** The "create" has only the top objects. Those below opened ones follow as new objects, in the same action. */
  protected override reportSnapshot(there: readonly number[]): void {
    runInAction(() => {
      super.reportSnapshot(there.filter((id) => Object.hasOwn(this.tree.systems, String(id))));
      this.reportChanges(there);
    });
  }

  protected reportChanges(there: readonly number[]): void {
    const { added, removed } = this.show(there);
    const updates = [
      ...removed.map((id) => ({ jsonpath: '', operation: 'delete', key: id })),
      ...entriesInOrder(this.copyOf(added)).map(([id, value]) => ({ jsonpath: '', operation: 'add', key: id, value })),
    ];
    if (updates.length) this.report('update', { updates });
  }

  private visibleIn(nodes: readonly Json[]): number[] {
    return nodes.flatMap((node) => {
      if (!isJsonMap(node) || typeof node.id !== 'number') return [];
      const { id, children } = node;
      return [id, ...(this.opened.has(id) && Array.isArray(children) ? this.visibleIn(children) : [])];
    });
  }
}
