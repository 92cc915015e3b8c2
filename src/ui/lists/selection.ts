import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';

/** The rows that the user has selected for a common action. Rows that leave the list are deselected. */
export class Selection<T extends { id: number | string }> {
  isOn = false;
  isBusy = false;
  /** Why the last action failed. */
  error: string | undefined = undefined;
  private readonly chosen = observable.map<T['id'], T>([], { deep: false });
  private stopFollowing = () => {};

  /** @param shown Returns the rows that can be selected at the moment */
  constructor(private readonly shown: () => readonly T[]) {
    makeAutoObservable<Selection<T>, 'chosen' | 'shown' | 'stopFollowing'>(this, {
      chosen: false,
      shown: false,
      stopFollowing: false,
      close: false,
    });
  }

  /** In the order of selection. */
  get items(): T[] {
    return [...this.chosen.values()];
  }

  has({ id }: T): boolean {
    return this.chosen.has(id);
  }

  begin(first?: T): void {
    if (!this.isOn) {
      this.isOn = true;
      this.stopFollowing = reaction(
        () => new Map(this.shown().map((item) => [item.id, item])),
        (items) => {
          this.keep((id) => items.has(id));
          // A reloaded list may contain new objects for the same rows.
          for (const id of this.chosen.keys()) this.chosen.set(id, items.get(id)!);
        },
      );
    }
    if (first) this.chosen.set(first.id, first);
  }

  toggle(item: T): void {
    if (!this.isBusy && !this.chosen.delete(item.id)) this.chosen.set(item.id, item);
  }

  /** Selects all shown rows, or none if all are selected. */
  toggleAll(): void {
    if (this.isBusy) return;
    this.begin();
    const shown = this.shown();
    if (shown.every((item) => this.has(item))) this.chosen.clear();
    else for (const item of shown) this.chosen.set(item.id, item);
  }

  /** Ends the selection, unless an action is running. */
  leave(): void {
    if (this.isBusy) return;
    this.close();
    this.isOn = false;
    this.error = undefined;
    this.chosen.clear();
  }

  /** Runs an action on the selected rows and deselects them, but for those that `work` returns, or all if it fails. */
  async run(work: (items: readonly T[]) => Promise<readonly T[] | void>, errorText: (error: unknown) => string) {
    if (this.isBusy) return;
    this.isBusy = true;
    this.error = undefined;
    try {
      const left = new Set((await work(this.items))?.map(({ id }) => id));
      runInAction(() => {
        this.isBusy = false;
        this.keep((id) => left.has(id));
        if (!this.chosen.size) this.leave();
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

  private keep(stays: (id: T['id']) => boolean) {
    for (const id of this.chosen.keys()) if (!stays(id)) this.chosen.delete(id);
  }
}
