import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';

/** The rows that the user has ticked to do something with all of them. What leaves the list isn't ticked any more. */
export class Selection<T extends { id: number | string }> {
  isOn = false;
  isBusy = false;
  /** Why the last work failed. */
  error: string | undefined = undefined;
  private readonly chosen = observable.map<T['id'], T>([], { deep: false });
  private stopFollowing = () => {};

  /** @param shown the rows that can be ticked at this moment */
  constructor(private readonly shown: () => readonly T[]) {
    makeAutoObservable<Selection<T>, 'chosen' | 'shown' | 'stopFollowing'>(this, {
      chosen: false,
      shown: false,
      stopFollowing: false,
      close: false,
    });
  }

  /** In the order in which they were ticked. */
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
          // A list that was loaded anew may hold new objects in place of the old ones.
          for (const id of this.chosen.keys()) this.chosen.set(id, items.get(id)!);
        },
      );
    }
    if (first) this.chosen.set(first.id, first);
  }

  toggle(item: T): void {
    if (!this.isBusy && !this.chosen.delete(item.id)) this.chosen.set(item.id, item);
  }

  /** Ticks all that is shown, or nothing if all is ticked. */
  toggleAll(): void {
    if (this.isBusy) return;
    this.begin();
    const shown = this.shown();
    if (shown.every((item) => this.has(item))) this.chosen.clear();
    else for (const item of shown) this.chosen.set(item.id, item);
  }

  /** Nothing happens while work is running. */
  leave(): void {
    if (this.isBusy) return;
    this.close();
    this.isOn = false;
    this.error = undefined;
    this.chosen.clear();
  }

  /** Works on the ticked rows and leaves them; those that `work` gives back stay ticked, after a failure all. */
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

  /** For the page that goes with it. */
  close(): void {
    this.stopFollowing();
  }

  private keep(stays: (id: T['id']) => boolean) {
    for (const id of this.chosen.keys()) if (!stays(id)) this.chosen.delete(id);
  }
}
