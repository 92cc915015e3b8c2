import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';

/** The rows that the user has selected for a common action. Rows that leave the list are deselected. */
export class Selection<T extends { id: number | string }> {
  isOn = false;
  isBusy = false;
  /** Why the last action failed. */
  error: string | undefined = undefined;
  private readonly selectedItems = observable.map<T['id'], T>([], { deep: false });
  private stopFollowing = () => {};

  /** @param shownItems Returns the rows that can be selected at the moment */
  constructor(private readonly shownItems: () => readonly T[]) {
    makeAutoObservable<Selection<T>, 'selectedItems' | 'shownItems' | 'stopFollowing'>(this, {
      selectedItems: false,
      shownItems: false,
      stopFollowing: false,
      close: false,
    });
  }

  /** In the order of selection. */
  get items(): T[] {
    return [...this.selectedItems.values()];
  }

  has({ id }: T): boolean {
    return this.selectedItems.has(id);
  }

  begin(firstItem?: T): void {
    if (!this.isOn) {
      this.isOn = true;
      this.stopFollowing = reaction(
        () => new Map(this.shownItems().map((item) => [item.id, item])),
        (items) => {
          this.keepItems((id) => items.has(id));
          // A reloaded list may contain new objects for the same rows.
          for (const id of this.selectedItems.keys()) this.selectedItems.set(id, items.get(id)!);
        },
      );
    }
    if (firstItem) this.selectedItems.set(firstItem.id, firstItem);
  }

  toggle(item: T): void {
    if (!this.isBusy && !this.selectedItems.delete(item.id)) this.selectedItems.set(item.id, item);
  }

  /** Selects all shown rows, or none if all are selected. */
  toggleAll(): void {
    if (this.isBusy) return;
    this.begin();
    const shownItems = this.shownItems();
    if (shownItems.every((item) => this.has(item))) this.selectedItems.clear();
    else for (const item of shownItems) this.selectedItems.set(item.id, item);
  }

  /** Ends the selection, unless an action is running. */
  leave(): void {
    if (this.isBusy) return;
    this.close();
    this.isOn = false;
    this.error = undefined;
    this.selectedItems.clear();
  }

  /** Runs an action on the selected rows and deselects them, but for those that `action` returns, or all if it fails. */
  async run(action: (items: readonly T[]) => Promise<readonly T[] | void>, errorText: (error: unknown) => string) {
    if (this.isBusy) return;
    this.isBusy = true;
    this.error = undefined;
    try {
      const remainingIds = new Set((await action(this.items))?.map(({ id }) => id));
      runInAction(() => {
        this.isBusy = false;
        this.keepItems((id) => remainingIds.has(id));
        if (!this.selectedItems.size) this.leave();
      });
    } catch (failure) {
      runInAction(() => {
        this.isBusy = false;
        this.error = errorText(failure);
      });
    }
  }

  /** Called when the page is closed. */
  close(): void {
    this.stopFollowing();
  }

  private keepItems(isKept: (id: T['id']) => boolean) {
    for (const id of this.selectedItems.keys()) if (!isKept(id)) this.selectedItems.delete(id);
  }
}
