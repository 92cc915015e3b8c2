import { action, makeObservable, observable, observableRef, runInAction, when } from 'mobx';
import { isRefusal, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { patchTargetKeyPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { Loading } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { accountSystems, type AccountSystems } from './filters';
import { ListedObjects } from './listedObjects';
import type { Lists } from './lists';
import { LiveList } from './liveList';
import type { ListKind } from './objectLists';

/** How long a move waits for the new orders of the other objects. */
const reportTimeout = 5_000;

export interface TreeOptions {
  /** The objects that were open when the user left them. */
  open?: Iterable<number>;
  /** Needed to open an account's only controller by itself. */
  systems?: AccountSystems;
}

/**
 * The account's controllers with their devices or programmes, each level in the user's order. The children of an object
 * are loaded when it is opened.
 */
export class ObjectTree extends LiveList<CloudObject> {
  /** Includes objects that aren't in the tree now: they open as soon as they arrive. */
  readonly openIds = observable.set<number>();
  private readonly objects = new ListedObjects();
  /** The loading state of each object's children. */
  private readonly branches = observable.map<number, Loading<void>>({}, { deep: false });
  private levels: ReadonlyMap<number | undefined, readonly CloudObject[]> = new Map();
  private topIds: ReadonlySet<number> = new Set();
  private readonly stopWaiting: () => void;

  constructor(
    feeds: Feeds,
    readonly kind: ListKind,
    private readonly newCabinet: Pick<NewCabinetClient, 'accountRequest'>,
    { open = [], systems }: TreeOptions = {},
  ) {
    super(feeds, {}, Infinity);
    makeObservable<ObjectTree, 'levels' | 'arrange'>(this, { levels: observableRef, arrange: action, drop: action });
    for (const id of open) this.openIds.add(id);
    const findOnlyItem = () => (systems?.ids?.length === 1 && this.items.length === 1 ? this.items[0] : undefined);
    this.stopWaiting = systems
      ? when(
          () => findOnlyItem()?.isSystem === true,
          () => void this.unfold(findOnlyItem()!),
        )
      : () => {};
  }

  /** The direct children of an object that have been loaded. */
  childrenOf(object: CloudObject): readonly CloudObject[] {
    return this.levels.get(object.id) ?? [];
  }

  /** Whether the children of an open object are loaded, loading, or failed to load. */
  branchOf(object: CloudObject): Loading<void> | undefined {
    return this.branches.get(object.id);
  }

  /** Opens an object, and loads its children unless that has been done. */
  async unfold(object: CloudObject): Promise<void> {
    const { id } = object;
    runInAction(() => this.openIds.add(id));
    if ((this.branches.get(id)?.state ?? 'failed') === 'failed') await this.loadChildren(id);
  }

  fold(object: CloudObject): void {
    runInAction(() => this.openIds.delete(object.id));
  }

  /**
   * Moves an object within its level, to before the one that is at `to` now; without a parent, it moves a controller.
   * The move shows at once. Rejects and undoes it if the cloud refuses, or if the orders leave no place there.
   */
  async move(parent: CloudObject | undefined, from: number, to: number): Promise<void> {
    const level = this.levels.get(parent?.id) ?? [];
    const object = level[from];
    const index = Math.min(Math.max(to > from ? to - 1 : to, 0), level.length - 1);
    if (!object || index === from) return;
    const newLevel = level.toSpliced(from, 1).toSpliced(index, 0, object);
    const oldOrder = orderOf(object);
    const order = orderAt(newLevel.map(orderOf), index);
    if (order === undefined) throw new StateFailure('The orders leave no place there');
    this.setOrder(object, order, newLevel);
    try {
      await this.newCabinet.accountRequest(`${this.kind}/order`, {
        method: 'PATCH',
        params: { object_id: object.id, order },
        headers: this.feed?.hash ? { 'Subscription-Hash': this.feed.hash } : {},
        quiet: true,
      });
    } catch (failure) {
      if (orderOf(object) === order) this.setOrder(object, oldOrder!, level);
      // The cloud may have moved it, and only its answer got lost.
      if (!isRefusal(failure)) void this.reload();
      throw failure;
    }
    // The other objects get their new orders from the stream, perhaps after the answer. The next move depends on them.
    const isReported = () => !level.some((other) => other !== object && orderOf(other) === order);
    await when(isReported, { timeout: reportTimeout }).catch(() => {});
  }

  /** Removes deleted objects at once, and everything below them. */
  drop(ids: readonly number[]): void {
    this.objects.drop(ids);
    if (this.isLoaded) this.arrange();
  }

  override close(): void {
    this.stopWaiting();
    super.close();
  }

  protected source({ order_by: _by, order: _order, ...query }: JsonMap): FeedSource {
    return { domain: this.kind, query, tree: true };
  }

  protected apply(type: string, body: JsonMap): void {
    const hasMembershipChanged = this.objects.apply(type, body);
    if (type === 'create') {
      this.levels = new Map();
      this.topIds = new Set(this.objects.all.map(({ id }) => id));
      this.branches.clear();
    }
    if (hasMembershipChanged || changesOrder(body)) this.arrange();
  }

  private setOrder(object: CloudObject, order: number, level: readonly CloudObject[]) {
    runInAction(() => {
      object.patch([{ jsonpath: 'order', value: order }]);
      this.arrange(level);
    });
  }

  /**
   * Sorts every level whose objects all have an order. Others, and objects with the same order, stay in their current
   * sequence, or in that of `sequence`.
   */
  private arrange(sequence: readonly CloudObject[] = []) {
    const objectsById = new Map(this.objects.all.map((object) => [object.id, object]));
    const removedIds = [...this.branches.keys()].filter((id) => !objectsById.has(id));
    if (removedIds.length) {
      for (const id of removedIds) this.branches.delete(id);
      // Removes what was below them, and arranges the rest.
      return this.drop(removedIds);
    }
    this.levels = this.sortLevels(sequence, objectsById);
    this.publish(this.levels.get(undefined) ?? [], false);
    for (const id of this.openIds) {
      const branch = this.branches.get(id);
      // The cloud may send the children after all.
      const isDue = !branch || (branch.state === 'failed' && this.levels.has(id));
      if (objectsById.has(id) && isDue) void this.loadChildren(id);
    }
  }

  private sortLevels(sequence: readonly CloudObject[], objectsById: ReadonlyMap<number, CloudObject>) {
    const objects = new Set([...sequence, ...[...this.levels.values()].flat(), ...objectsById.values()]);
    const levels = new Map<number | undefined, CloudObject[]>();
    // An object that was removed and added again is a new one.
    const currentObjects = [...objects].filter((object) => objectsById.get(object.id) === object);
    for (const object of currentObjects) {
      const parent = this.parentOf(object, objectsById);
      const level = levels.get(parent) ?? [];
      level.push(object);
      levels.set(parent, level);
    }
    for (const level of levels.values())
      if (level.every((object) => orderOf(object) !== undefined)) level.sort(byOrder);
    return levels;
  }

  /** Undefined for an object at the top. */
  private parentOf({ id, parentId = -1, isSystem }: CloudObject, objectsById: ReadonlyMap<number, CloudObject>) {
    const isTop = this.topIds.has(id) || (isSystem && (parentId === id || !objectsById.has(parentId)));
    return isTop ? undefined : parentId;
  }

  private loadChildren(id: number): Promise<void> {
    const branch = new Loading(async () => {
      // A feed can't load more while it applies an event.
      await Promise.resolve();
      await this.feed?.open(id).catch((failure: unknown) => {
        // A v3 server sends the children apart from its response, which may have got lost.
        if (!this.levels.has(id)) throw failure;
      });
    });
    runInAction(() => this.branches.set(id, branch));
    return branch.load();
  }
}

const orderOf = (object: CloudObject) => readJsonPath(['order'], object.ownJson, 'integer');
const byOrder = (one: CloudObject, other: CloudObject) => orderOf(one)! - orderOf(other)!;

const changesOrder = ({ objects, updates }: JsonMap) =>
  isJsonMap(objects) ||
  (readJsonPath([], updates, 'list') ?? []).some(
    (update) => isJsonMap(update) && ['order', 'parent_id'].includes(patchTargetKeyPath(update) ?? ''),
  );

/**
 * The new order of an object that has been moved to this place: the order of the object that was there. Undefined unless
 * the orders around it ascend.
 */
function orderAt(orders: readonly (number | undefined)[], index: number): number | undefined {
  const oldOrder = orders[index];
  const before = index > 0 ? orders[index - 1] : -Infinity;
  const after = index < orders.length - 1 ? orders[index + 1] : Infinity;
  if (oldOrder === undefined || before === undefined || after === undefined) return undefined;
  if (before >= after || oldOrder === before || oldOrder === after) return undefined;
  return Math.min(Math.max(oldOrder, before), after);
}

/** `open` are the ids that the user had open; without it, an account's only controller opens by itself. */
export function objectTree(lists: Lists, kind: ListKind, open?: Iterable<number>): ObjectTree {
  const options = open ? { open } : { systems: accountSystems(lists) };
  return new ObjectTree(lists.feeds, kind, lists.services.newCabinet, options);
}
