import { compareShallow, computed, makeAutoObservable, observableRef, runInAction, untracked } from 'mobx';
import { showRefusal } from '../../core/api/showRefusal';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { SystemsPager } from '../../core/lists/old/oldLists';
import { OldObjectList } from '../../core/lists/old/oldObjectList';
import { controllerTitles } from '../../core/model/controllerNames';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import type { SystemRecord } from '../../core/model/records/systems';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import { translate } from '../../core/texts/translate';

/** A controller's id, 'foreign' for those of other users, or 'all'. */
export type PageKey = number | 'foreign' | 'all';

export interface BoardPage {
  key: PageKey;
  title: string;
  /** A controller without favourites has a page, but no tab. */
  hasTab: boolean;
}

/** All turned tiles turn back together, this long after the last one was turned. */
const turnBackDelay = 5000;

const systemIdOf = ({ systemId, id }: ObjectRecord) => systemId ?? id;
/** Untracked, since an object's controller never changes. */
const holderSystemId = (holder: ObjectHolder) => systemIdOf(untracked(() => holder.record));

/** The favourites of the old cabinet: their pages, their order and its editing, and which tiles show their back. */
export class Favourites {
  readonly list: OldObjectList;
  readonly pager: SystemsPager;
  shown: PageKey = 'all';
  isSaving = false;
  /** The tile that the user is dragging. */
  held: ObjectHolder | undefined = undefined;
  /** The favourite just added, which is highlighted. */
  newest: ObjectHolder | undefined = undefined;
  private over: ObjectHolder | undefined;
  /** The favourites before and after the user's changes in sort mode. */
  private sorting: { before: readonly ObjectHolder[]; now: readonly ObjectHolder[] } | undefined = undefined;
  private readonly turned = new Set<string>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stopListening: (() => void) | undefined;
  /** Compared shallowly: a reload without changes redraws nothing. */
  private readonly listed = computed(() => [...this.list.items], { equals: compareShallow });

  constructor(
    private readonly app: Pick<App, 'oldCabinet' | 'notices' | 'foreground'>,
    private readonly hub: Pick<Hub, 'objects' | 'marks'> & { removal: Pick<Hub['removal'], 'onDeleted'> },
  ) {
    const { oldCabinet } = app;
    this.list = new OldObjectList({ oldCabinet, objects: hub.objects }, 'favourites');
    this.pager = new SystemsPager(oldCabinet);
    makeAutoObservable<Favourites, 'app' | 'hub' | 'over' | 'sorting' | 'timer' | 'stopListening' | 'listed'>(this, {
      list: false,
      pager: false,
      held: observableRef,
      newest: observableRef,
      sorting: observableRef,
      app: false,
      hub: false,
      over: false,
      timer: false,
      stopListening: false,
      listed: false,
    });
  }

  open(): void {
    this.stopListening = this.hub.removal.onDeleted((id) => this.list.drop([id]));
  }

  close(): void {
    this.stopListening?.();
    clearTimeout(this.timer);
    this.pager.close();
    this.list.close();
  }

  /** Does nothing in sort mode, so as not to disturb the user. */
  async reload(): Promise<void> {
    if (!this.isSorting) await this.list.reload();
  }

  /** Including hidden ones; undefined until all have loaded. */
  private get systems(): readonly SystemRecord[] | undefined {
    return this.pager.all;
  }

  get items(): readonly ObjectHolder[] {
    return this.sorting?.now ?? this.listed.get();
  }

  /** All favourites, then one page for each visible controller and one for other users'. A single page has no tab. */
  get pages(): readonly BoardPage[] {
    const { systems } = this;
    const all: BoardPage = { key: 'all', title: translate('All systems'), hasTab: true };
    const hasForeign = this.itemsOn('foreign').length > 0;
    if (!systems || (systems.length < 2 && !hasForeign)) return [{ ...all, hasTab: false }];
    const seen = systems.filter(({ isHidden }) => !isHidden);
    const titles = controllerTitles(seen);
    const pages = seen.map((system, at): BoardPage => {
      const key = systemIdOf(system);
      return { key, title: titles[at]!, hasTab: !this.items.length || this.itemsOn(key).length > 0 };
    });
    const foreign: BoardPage = { key: 'foreign', title: translate('Foreign systems'), hasTab: true };
    return [all, ...pages, ...(hasForeign ? [foreign] : [])];
  }

  itemsOn(page: PageKey): readonly ObjectHolder[] {
    const { items, systems } = this;
    if (page === 'all') return items;
    if (page !== 'foreign') return items.filter((item) => holderSystemId(item) === page);
    if (!systems) return [];
    const own = new Set(systems.map(systemIdOf));
    return items.filter((item) => !own.has(holderSystemId(item)));
  }

  show(page: PageKey): void {
    if (page !== this.shown) this.newest = undefined;
    this.shown = page;
  }

  /** Highlights the last of these favourites, on a page that has it. */
  highlight(ids: readonly number[]): void {
    const newest = this.items.findLast(({ id }) => ids.includes(id));
    if (newest && !this.itemsOn(this.shown).includes(newest)) this.shown = 'all';
    this.newest = newest;
  }

  isTurned(tile: string): boolean {
    return this.turned.has(tile);
  }

  turn(tile: string): void {
    if (this.turned.delete(tile)) return;
    this.turned.add(tile);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => runInAction(() => this.turned.clear()), turnBackDelay);
  }

  turnBack(tile: string): void {
    this.turned.delete(tile);
  }

  get isSorting(): boolean {
    return this.sorting !== undefined;
  }

  sort(): void {
    const { items } = this;
    this.turned.clear();
    this.sorting ??= { before: items, now: items };
  }

  /** Restores the previous order. */
  cancel(): void {
    if (this.isSaving) return;
    this.letGo();
    this.sorting = undefined;
  }

  /** The cloud is told on `save`. */
  remove(favourite: ObjectHolder): void {
    this.arrange((items) => items.filter((item) => item !== favourite));
  }

  take(favourite: ObjectHolder): void {
    if (!this.isSorting || this.isSaving) return;
    this.held = favourite;
    this.over = undefined;
  }

  /** Swaps the dragged tile with another one that it has come upon. */
  carryOver(target: ObjectHolder): void {
    const { held, over } = this;
    if (!held || target === over) return;
    this.over = target;
    this.arrange((items) => items.map((item) => (item === held ? target : item === target ? held : item)));
  }

  letGo(): void {
    this.held = undefined;
  }

  /** Saves the changes, then leaves sort mode. After a refusal the user is told why, and sort mode stays. */
  async save(): Promise<void> {
    const { sorting, isSaving } = this;
    if (!sorting || isSaving) return;
    const { before } = sorting;
    let { now } = sorting;
    this.letGo();
    this.isSaving = true;
    const endWork = this.app.foreground.keepActive();
    try {
      const removed = before.filter((item) => !now.includes(item));
      const kept = before.filter((item) => now.includes(item));
      if (removed.length) {
        if (!(await this.hub.marks.setFavoriteMark(removed, false))) return;
        // The removal stands, even if the order is refused.
        runInAction(() => {
          this.list.items = this.list.items.filter((item) => !removed.includes(item));
          this.sorting = { before: kept, now };
        });
      }
      if (now.some((item, at) => item !== kept[at])) {
        await this.list.reload();
        const { items, hasMore } = this.list;
        // The cloud refuses an order with favourites that another phone has removed meanwhile.
        if (!hasMore) now = now.filter((item) => items.includes(item));
        const params = { new_sort_order: now.map(({ id }) => id) };
        await this.app.oldCabinet.legacyRequest('objects/change_sort_number_favorite_object', { params });
      }
      runInAction(() => {
        this.list.items = now;
        this.sorting = undefined;
      });
      void this.list.reload();
    } catch (failure) {
      showRefusal(this.app.notices, failure);
    } finally {
      endWork();
      runInAction(() => (this.isSaving = false));
    }
  }

  private arrange(change: (items: readonly ObjectHolder[]) => readonly ObjectHolder[]) {
    if (this.sorting && !this.isSaving) this.sorting = { ...this.sorting, now: change(this.sorting.now) };
  }
}
