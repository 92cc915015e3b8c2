import { isJsonMap, type Json } from '../json/json';
import { entriesInOrder } from '../json/order';
import type { ChannelEvent } from '../realtime/channel';
import type { IdList, ListRequest } from '../realtime/documents';
import { cardFields, type LiveSession } from '../realtime/liveSession';
import { ChannelFeed } from './channelFeed';
import type { ApplyEvent } from './feeds';
import { pagination } from './listRequest';

const listName = 'rows';

/** Delivers a list or a tree of objects. The cloud sends the ids of all, but only the visible ones are loaded. */
export class RowFeed extends ChannelFeed {
  protected readonly list: IdList;
  private limit = 0;
  private hasMore = false;
  /** For a tree: the objects whose children are visible. */
  private readonly opened = new Set<number>();

  constructor(session: LiveSession, request: ListRequest, apply: ApplyEvent, isTree = false) {
    super(session, cardFields, apply);
    this.list = this.channel.openList(listName, request, isTree);
  }

  load(limit = Infinity): Promise<void> {
    if (limit <= this.limit) {
      this.isAsked = true;
      this.channel.askAgain(listName);
    }
    this.limit = limit;
    this.isDue = true;
    this.opened.clear();
    return this.whenWhole();
  }

  open(id: number): Promise<void> {
    this.opened.add(id);
    return this.whenWhole();
  }

  protected take({ type }: ChannelEvent): void {
    if (!/^(list|tree)/.test(type)) return;
    this.isAsked = false;
    this.refresh();
  }

  protected refresh(): void {
    const { list, limit } = this;
    if (!list.isLoaded) return;
    const tops = entriesInOrder(list.systems).map(([, top]) => top);
    const { there, isWhole } = this.subscribe(list.isTree ? this.visibleIn(tops) : this.rows(limit));
    const isDone = isWhole && !this.isAsked;
    const isDue = isDone && this.isDue;
    // The children of open nodes stay until the whole snapshot has arrived again.
    if (!isDue && (!this.isBegun || this.isAsked)) return;
    if (list.isTree) this.reportNodes(there, isDue);
    else this.reportRows(there, isDue);
    if (isDone) this.end();
  }

  protected rows(limit: number): readonly number[] {
    return this.list.ids.slice(0, limit);
  }

  private reportRows(there: readonly number[], isDue: boolean) {
    const hasMore = this.list.ids.length > this.limit;
    const shown = [...this.shown];
    const isSame = hasMore === this.hasMore && there.length === shown.length && there.every((id, i) => id === shown[i]);
    if (isSame && !isDue) return;
    this.hasMore = hasMore;
    this.reportSnapshot({ pagination: pagination(hasMore) }, there);
  }

  /** At first only the top objects are reported. Those below an opened node follow as new objects. */
  private reportNodes(there: readonly number[], isDue: boolean) {
    const isTop = (id: number) => Object.hasOwn(this.list.systems, String(id));
    if (isDue) this.reportSnapshot({}, there.filter(isTop));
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
