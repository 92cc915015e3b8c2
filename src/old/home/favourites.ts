import {
  compareShallow,
  compareStructural,
  computed,
  makeAutoObservable,
  observableRef,
  runInAction,
  untracked,
} from 'mobx';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { SystemsPager } from '../../core/lists/old/oldLists';
import { OldObjectList } from '../../core/lists/old/oldObjectList';
import { controllerNamesOf, controllerTitles } from '../../core/model/old/controllerNames';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { SystemRecord } from '../../core/model/old/records/systems';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { translate } from '../../core/texts/translate';
import { SortMode } from './sortMode';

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

/** The favourites of the old cabinet: their pages, and which tiles show their back. */
export class Favourites {
  readonly list: OldObjectList;
  readonly systemsPager: SystemsPager;
  shownPage: PageKey = 'all';
  /** The favourite just added, which is highlighted. */
  newestFavourite: ObjectHolder | undefined = undefined;
  /** Set while the user sorts the board. */
  sortMode: SortMode | undefined = undefined;
  private readonly turnedTiles = new Set<string>();
  private turnBackTimer: ReturnType<typeof setTimeout> | undefined;
  private stopListening: (() => void) | undefined;
  /** Compared shallowly: a reload without changes redraws nothing. */
  private readonly loadedFavourites = computed(() => [...this.list.items], { equals: compareShallow });
  /** Compared by value, since few updates change a name. */
  private readonly controllersOfNamesakes = computed(
    () => {
      const records = this.items.map(({ record }) => record);
      const controllerNames = controllerNamesOf(records);
      const hasNamesake = ({ name, systemId }: ObjectRecord) =>
        records.some((other) => other.name === name && other.systemId !== systemId);
      return new Map(records.filter(hasNamesake).map(({ id, systemId }) => [id, controllerNames.get(systemId)]));
    },
    { equals: compareStructural },
  );

  constructor(
    private readonly app: Pick<App, 'oldCabinet' | 'notices' | 'foreground'>,
    private readonly hub: Pick<Hub, 'objects'> & { removal: Pick<Hub['removal'], 'onDeleted'> },
  ) {
    const { oldCabinet } = app;
    this.list = new OldObjectList({ oldCabinet, objects: hub.objects }, 'favourites');
    this.systemsPager = new SystemsPager(oldCabinet, hub.objects.forHolders);
    makeAutoObservable<
      Favourites,
      'app' | 'hub' | 'turnBackTimer' | 'stopListening' | 'loadedFavourites' | 'controllersOfNamesakes'
    >(this, {
      list: false,
      systemsPager: false,
      newestFavourite: observableRef,
      sortMode: observableRef,
      app: false,
      hub: false,
      turnBackTimer: false,
      stopListening: false,
      loadedFavourites: false,
      controllersOfNamesakes: false,
    });
  }

  open(): void {
    this.stopListening = this.hub.removal.onDeleted((id) => this.list.drop([id]));
  }

  close(): void {
    this.stopListening?.();
    clearTimeout(this.turnBackTimer);
    this.systemsPager.close();
    this.list.close();
  }

  /** Does nothing in sort mode, so as not to disturb the user. */
  async reload(): Promise<void> {
    if (!this.isSorting) await this.list.reload();
  }

  /** Including hidden ones; undefined until all have loaded. */
  private get systems(): readonly SystemRecord[] | undefined {
    return this.systemsPager.all;
  }

  get items(): readonly ObjectHolder[] {
    return this.sortMode?.items ?? this.loadedFavourites.get();
  }

  /** All favourites, then one page for each visible controller and one for other users'. A single page has no tab. */
  get pages(): readonly BoardPage[] {
    const { systems, list } = this;
    const allPage: BoardPage = { key: 'all', title: translate('All systems'), hasTab: true };
    // Tiles of several controllers always get tabs, which come with them, so as not to push them down later.
    if (!systems || (!list.isLoaded && !list.failure))
      return [{ ...allPage, hasTab: new Set(this.items.map(holderSystemId)).size > 1 }];
    const hasForeign = this.itemsOn('foreign').length > 0;
    if (systems.length < 2 && !hasForeign) return [{ ...allPage, hasTab: false }];
    const visibleSystems = systems.filter(({ isHidden }) => !isHidden);
    const titles = controllerTitles(visibleSystems);
    const systemPages = visibleSystems.map((system, index): BoardPage => {
      const key = systemIdOf(system);
      return { key, title: titles[index]!, hasTab: !this.items.length || this.itemsOn(key).length > 0 };
    });
    const pages = [allPage, ...systemPages];
    if (hasForeign) pages.push({ key: 'foreign', title: translate('Foreign systems'), hasTab: true });
    return pages;
  }

  itemsOn(page: PageKey): readonly ObjectHolder[] {
    const { items, systems } = this;
    if (page === 'all') return items;
    if (page !== 'foreign') return items.filter((item) => holderSystemId(item) === page);
    if (!systems) return [];
    const ownSystemIds = new Set(systems.map(systemIdOf));
    return items.filter((item) => !ownSystemIds.has(holderSystemId(item)));
  }

  /** The name of a favourite's controller, if another controller has a favourite of the same name. */
  controllerOfNamesake({ id }: ObjectHolder): string | undefined {
    return this.controllersOfNamesakes.get().get(id);
  }

  showPage(page: PageKey): void {
    if (page !== this.shownPage) this.newestFavourite = undefined;
    this.shownPage = page;
  }

  /** Highlights the last of these favourites, on a page that has it. */
  highlight(ids: readonly number[]): void {
    const newest = this.items.findLast(({ id }) => ids.includes(id));
    if (newest && !this.itemsOn(this.shownPage).includes(newest)) this.shownPage = 'all';
    this.newestFavourite = newest;
  }

  isTurned(tile: string): boolean {
    return this.turnedTiles.has(tile);
  }

  turn(tile: string): void {
    if (this.turnedTiles.delete(tile)) return;
    this.turnedTiles.add(tile);
    clearTimeout(this.turnBackTimer);
    this.turnBackTimer = setTimeout(() => runInAction(() => this.turnedTiles.clear()), turnBackDelay);
  }

  turnBack(tile: string): void {
    this.turnedTiles.delete(tile);
  }

  get isSorting(): boolean {
    return this.sortMode !== undefined;
  }

  startSorting(): void {
    const { items, list, app } = this;
    this.turnedTiles.clear();
    this.sortMode ??= new SortMode(items, list, app, () => (this.sortMode = undefined));
  }
}
