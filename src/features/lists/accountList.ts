import {
  action,
  autorun,
  compareStructural,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  untracked,
} from 'mobx';
import { catalogIfLoaded } from '../../core/catalog/catalog';
import type { Hub } from '../../core/hub';
import { listFilters, type FilterSource } from '../../core/lists/filters';
import type { ListQuery } from '../../core/lists/liveList';
import { type ListKind, ObjectList } from '../../core/lists/objectLists';
import { objectTree, type ObjectTree } from '../../core/lists/objectTree';
import { logLine } from '../../core/log/logLine';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { AppSettings, Settings } from '../../core/settings/appSettings';
import { Queue } from '../../core/settings/storing';
import { Selection } from '../../ui/lists/selection';
import { type Address, type ListState, readState, readStatuses, writeState } from './listState';

/** The settings that store a list's view and open branches. */
const settingKeys = {
  devices: { isFlat: 'deviceListFlat', open: 'deviceListExpanded' },
  programs: { isFlat: 'programsListFlat', open: 'programsListExpanded' },
} as const;

/** Untracked, since the type of an object never changes. */
export const canHoldOthers = (object: CloudObject) =>
  catalogIfLoaded()?.config(untracked(() => object.type))?.tree === true;

/** The account's devices or programmes, as a flat list or as a tree of controllers. */
export class AccountList {
  state: ListState;
  isReordering = false;
  flatList: ObjectList | undefined = undefined;
  tree: ObjectTree | undefined = undefined;
  /** The available and selected filters, which outlive the page. */
  readonly filters: FilterSource;
  /** The objects selected for a common action. */
  readonly selection = new Selection(() => this.visibleObjects);
  /** The ids of the branches that the user has opened. A search or a filter unfolds more while it is active. */
  private openedIds: Set<number>;
  private unfoldedIds = new Set<number>();
  private cleanups: (() => void)[] = [];
  private readonly moves = new Queue();

  constructor(
    readonly kind: ListKind,
    private readonly hub: Pick<Hub, 'lists' | 'removal'>,
    private readonly settings: Settings,
    private readonly address: Address,
  ) {
    this.filters = listFilters(hub.lists, kind);
    const initialAddress = Object.keys(address).length ? address : hub.lists.lastQueries.get(kind);
    this.state = readState(initialAddress ?? {}, this.isUsuallyFlat);
    this.openedIds = new Set(settings.current[settingKeys[kind].open]);
    this.makeSource();
    makeObservable(this, {
      state: observableRef,
      isReordering: observable,
      flatList: observableRef,
      tree: observableRef,
      query: computed({ equals: compareStructural }),
      currentAddress: computed({ equals: compareStructural }),
      isFiltered: computed,
      canReorder: computed,
      change: action,
      reorder: action,
    });
  }

  get source(): ObjectList | ObjectTree {
    return (this.flatList ?? this.tree)!;
  }

  /** The loaded objects outside folded branches. */
  get visibleObjects(): readonly CloudObject[] {
    const { flatList, tree } = this;
    if (!tree) return flatList!.items;
    let isBranchLoading = false;
    const withDescendants = (object: CloudObject): CloudObject[] => {
      if (!tree.openIds.has(object.id)) return [object];
      isBranchLoading ||= tree.branchOf(object)?.state === 'loading';
      return [object, ...tree.childrenOf(object).flatMap(withDescendants)];
    };
    const objects = tree.items.flatMap(withDescendants);
    // While a branch reloads, its objects are unknown, so the selected ones are kept.
    return isBranchLoading ? [...objects, ...this.selection.items] : objects;
  }

  get query(): ListQuery {
    const { isFlat, mark, search, order } = this.state;
    const { system_ids, ...filters } = this.filters.query();
    return {
      filters: isFlat && system_ids ? { ...filters, system_ids } : filters,
      quick: mark ? { [mark]: true } : {},
      search: search.trim(),
      order: isFlat && order ? order : undefined,
    };
  }

  /** The current state of the list, as the query of its address. The states of the first address stay until a change. */
  get currentAddress(): Address {
    const statuses = readStatuses(this.address);
    const selected = [...(this.filters.selection.get('statuses') ?? [])];
    const areKept = statuses.length > 0 && compareStructural(statuses, selected);
    return { ...writeState(this.state), ...(areKept && { state_statuses: statuses.join(',') }) };
  }

  /** Whether a search or a filter is active, not just a mark. */
  get isFiltered(): boolean {
    return !!this.query.search || Object.keys(this.query.filters!).length > 0;
  }

  /** Whether the whole tree is shown, in the user's own order. */
  get canReorder(): boolean {
    return !this.state.isFlat && !this.state.mark && !this.isFiltered;
  }

  open(): void {
    const statuses = readStatuses(this.address);
    if (statuses.length) {
      this.filters.clear(['statuses']);
      this.filters.select('statuses', statuses);
    }
    this.load();
    this.refreshFilters();
    const stopFollowing = reaction(
      () => this.query,
      (query) => {
        this.reorder(false);
        this.unfoldedIds.clear();
        this.tree?.openIds.replace(this.openedIds);
        this.source.setQuery(query);
      },
    );
    const { lists, removal } = this.hub;
    const stopKeeping = autorun(() => void lists.lastQueries.set(this.kind, this.currentAddress));
    // A search or a filter unfolds the branches with its results, but none that the user has folded since. Nothing is
    // unfolded while the results are loading, since the tree still shows the previous ones.
    const isNarrowed = () => untracked(() => !this.canReorder);
    const stopUnfolding = reaction(
      () => (this.tree && !this.tree.isLoading && isNarrowed() ? this.visibleObjects.filter(canHoldOthers) : []),
      (holders) => this.unfold(holders),
      { fireImmediately: true },
    );
    const stopDropping = removal.onDeleted((id) => this.source.drop([id]));
    this.cleanups = [stopFollowing, stopKeeping, stopUnfolding, stopDropping, lists.addOpenPage(this)];
  }

  close(): void {
    for (const end of this.cleanups) end();
    this.selection.close();
    this.source.close();
  }

  change(changes: Partial<ListState>): void {
    const { isFlat, mark, search } = this.state;
    this.state = { ...this.state, ...changes };
    // A new order shows the same objects, and keeps the selection.
    if (isFlat !== this.state.isFlat || mark !== this.state.mark || search !== this.state.search)
      this.selection.leave();
    if (this.state.isFlat === isFlat) return;
    this.isReordering = false;
    this.source.close();
    this.makeSource();
    this.load();
  }

  toggleView(): void {
    this.change({ isFlat: !this.state.isFlat });
    this.saveSetting('isFlat', this.state.isFlat);
  }

  reorder(isOn: boolean): void {
    this.isReordering = isOn && this.canReorder;
    if (this.isReordering) this.selection.leave();
  }

  /** Removes objects whose new marks no longer match the list. */
  dropMismatches(marked: readonly CloudObject[]): void {
    const { mark } = this.state;
    const isMismatch = (object: CloudObject) => {
      const isHidden = object.valueAt('hidden') === true;
      if (mark === 'hidden') return !isHidden;
      return (isHidden && !object.isSystem) || (mark === 'favorite' && object.valueAt('favorite') !== true);
    };
    const mismatches = new Set(marked.filter(isMismatch));
    const remainingObjects = this.visibleObjects.filter((object) => !mismatches.has(object));
    // An object with others below it stays until the cloud confirms the change.
    const holderIds = new Set(remainingObjects.flatMap(({ systemId, parentId }) => [systemId, parentId]));
    const canBeDropped = (object: CloudObject) => !holderIds.has(object.id) && !(this.tree && object.isSystem);
    this.source.drop([...mismatches].filter(canBeDropped).map(({ id }) => id));
  }

  async refresh(): Promise<void> {
    this.refreshFilters();
    await this.source.reload();
  }

  /** Opens or folds a branch of the tree, and remembers that for the next start. */
  toggle(object: CloudObject): void {
    const tree = this.tree!;
    const { id } = object;
    if (tree.openIds.has(id)) {
      tree.fold(object);
      this.openedIds.delete(id);
    } else {
      void tree.unfold(object);
      this.openedIds.add(id);
    }
    this.saveSetting('open', [...this.openedIds]);
  }

  /**
   * Moves an object within its level, before the first of `followers` that is still there. Each move waits for the one
   * before, on whose result its order depends.
   */
  move(parent: CloudObject | undefined, id: number, followers: readonly number[]): Promise<void> {
    const tree = this.tree!;
    return this.moves.run(() => {
      const level = (parent ? tree.childrenOf(parent) : tree.items).map((object) => object.id);
      const nextId = followers.find((follower) => level.includes(follower));
      return tree.move(parent, level.indexOf(id), nextId === undefined ? level.length : level.indexOf(nextId));
    });
  }

  private get isUsuallyFlat(): boolean {
    return this.settings.current[settingKeys[this.kind].isFlat] ?? false;
  }

  /** Only the current view has a source, and so an event stream. */
  private makeSource() {
    const { isFlat } = this.state;
    const { lists } = this.hub;
    this.unfoldedIds.clear();
    this.flatList = isFlat ? new ObjectList(lists.feeds, this.kind) : undefined;
    this.tree = isFlat ? undefined : objectTree(lists, this.kind, this.openedIds);
  }

  private unfold(objects: readonly CloudObject[]) {
    for (const object of objects) {
      if (this.unfoldedIds.has(object.id)) continue;
      this.unfoldedIds.add(object.id);
      void this.tree!.unfold(object);
    }
  }

  private load() {
    this.source.setQuery(this.query);
    void this.source.refresh();
  }

  private refreshFilters() {
    this.filters.refresh().catch((failure) => logLine(`Filters of ${this.kind} not loaded: ${failure}`));
  }

  private saveSetting(what: 'isFlat' | 'open', value: boolean | number[]) {
    void this.settings.change({ [settingKeys[this.kind][what]]: value } as Partial<AppSettings>);
  }
}
