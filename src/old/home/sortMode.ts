import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showRefusal } from '../../core/api/showRefusal';
import type { App } from '../../core/app';
import type { OldObjectList } from '../../core/lists/old/oldObjectList';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import { setFavoriteMark } from '../../core/objects/old/setFavoriteMark';

type SortServices = Pick<App, 'oldCabinet' | 'notices' | 'foreground'>;

/** The board's sort mode: the user removes favourites and drags them to other places, then saves or cancels. */
export class SortMode {
  isSaving = false;
  /** The tile that the user is dragging. */
  draggedFavourite: ObjectHolder | undefined = undefined;
  /** Tells screen readers where a tile is that was moved by an arrow key. */
  announcement = '';
  private lastTarget: ObjectHolder | undefined;
  private savedItems: readonly ObjectHolder[];

  /**
   * @param items the favourites as the user has arranged them
   * @param list the favourites in the cloud
   */
  constructor(
    public items: readonly ObjectHolder[],
    private readonly list: OldObjectList,
    private readonly services: SortServices,
    private readonly onEnd: () => void,
  ) {
    this.savedItems = items;
    makeAutoObservable<SortMode, 'lastTarget' | 'savedItems' | 'list' | 'services' | 'onEnd'>(this, {
      items: observableRef,
      draggedFavourite: observableRef,
      lastTarget: false,
      savedItems: false,
      list: false,
      services: false,
      onEnd: false,
    });
  }

  /** The cloud is told on `save`. */
  remove(favourite: ObjectHolder): void {
    this.rearrange((items) => items.filter((item) => item !== favourite));
  }

  startDragging(favourite: ObjectHolder): void {
    if (this.isSaving) return;
    this.draggedFavourite = favourite;
    this.lastTarget = undefined;
  }

  /** Swaps the dragged tile with another one that it has come upon. */
  dragOver(target: ObjectHolder): void {
    const { draggedFavourite, lastTarget } = this;
    if (!draggedFavourite || target === lastTarget) return;
    this.lastTarget = target;
    this.rearrange((items) =>
      items.map((item) => (item === draggedFavourite ? target : item === target ? draggedFavourite : item)),
    );
  }

  stopDragging(): void {
    this.draggedFavourite = undefined;
  }

  /** Leaves sort mode, which restores the previous order. */
  cancel(): void {
    if (this.isSaving) return;
    this.stopDragging();
    this.onEnd();
  }

  /** Saves the changes, then leaves sort mode. After a refusal the user is told why, and sort mode stays. */
  async save(): Promise<void> {
    if (this.isSaving) return;
    this.stopDragging();
    this.isSaving = true;
    const { notices, foreground } = this.services;
    const endWork = foreground.keepActive();
    try {
      if (!(await this.saveRemovals())) return;
      const savedOrder = await this.saveOrder();
      runInAction(() => {
        this.list.items = savedOrder;
        this.onEnd();
      });
    } catch (failure) {
      showRefusal(notices, failure);
    } finally {
      endWork();
      runInAction(() => (this.isSaving = false));
      // After a failure too: the cloud may have made the change, and only its answer got lost.
      void this.list.reload();
    }
  }

  /** Resolves to false if the cloud has refused. */
  private async saveRemovals(): Promise<boolean> {
    const removed = this.savedItems.filter((item) => !this.items.includes(item));
    if (!removed.length) return true;
    if (!(await setFavoriteMark(this.services.oldCabinet, removed, false))) return false;
    // The removal stands, even if the order is refused.
    this.savedItems = this.savedItems.filter((item) => !removed.includes(item));
    runInAction(() => (this.list.items = this.list.items.filter((item) => !removed.includes(item))));
    return true;
  }

  /** Sends the order if it has changed. Resolves to the favourites in their order. */
  private async saveOrder(): Promise<readonly ObjectHolder[]> {
    const { items, savedItems, list } = this;
    if (items.every((item, index) => item === savedItems[index])) return items;
    await list.reload();
    // The cloud refuses an order with favourites that another phone has removed meanwhile.
    const order = list.hasMore ? items : items.filter((item) => list.items.includes(item));
    if (!order.length) return order;
    const params = { new_sort_order: order.map(({ id }) => id) };
    await this.services.oldCabinet.legacyRequest('objects/change_sort_number_favorite_object', { params });
    return order;
  }

  private rearrange(change: (items: readonly ObjectHolder[]) => readonly ObjectHolder[]) {
    if (!this.isSaving) this.items = change(this.items);
  }
}
