import { action, computed, makeObservable, observable, observableRef, reaction } from 'mobx';
import type { Lists } from '../../core/lists/lists';
import { MonitoringTable, TableList } from '../../core/lists/tables';

/** Limits for the size of cells. */
export const scaleLimits = { min: 0.7, max: 1.8 };

/** The account's tables and the selected one. The page shares them with its full-screen view. */
export class Monitoring {
  readonly tables: TableList;
  table: MonitoringTable | undefined = undefined;
  scale = 1;
  private stopWatching: (() => void) | undefined;

  constructor(private readonly lists: Pick<Lists, 'feeds' | 'services'>) {
    this.tables = new TableList(lists.feeds, lists.services.newCabinet);
    makeObservable<Monitoring, 'idToShow'>(this, {
      table: observableRef,
      scale: observable,
      idToShow: computed,
      show: action,
      setScale: action,
    });
  }

  open(): void {
    this.stopWatching = reaction(
      () => this.idToShow,
      (id) => this.show(id),
    );
    void this.tables.refresh();
  }

  close(): void {
    this.stopWatching?.();
    this.tables.close();
    this.table?.close();
  }

  /** The selected table's name, which the list has before the table itself. */
  get name(): string | undefined {
    const { table } = this;
    return table && (this.tables.items.find(({ id }) => id === table.id)?.name ?? (table.name || undefined));
  }

  show(id: number | undefined): void {
    if (id === this.table?.id) return;
    this.table?.close();
    const { feeds, services } = this.lists;
    this.table = id === undefined ? undefined : new MonitoringTable(feeds, id, services.newCabinet);
    void this.table?.refresh();
  }

  async delete({ id }: MonitoringTable): Promise<void> {
    await this.tables.delete(id);
    if (this.table?.id === id) this.show(undefined);
  }

  setScale(scale: number): void {
    this.scale = scale;
  }

  /** The selected table's id, or the first one's if the complete list lacks it. */
  private get idToShow(): number | undefined {
    const { items, isLoaded, hasMore } = this.tables;
    const id = this.table?.id;
    const isThere = id !== undefined && (hasMore || items.some((table) => table.id === id));
    return isThere || !isLoaded ? id : items[0]?.id;
  }
}
