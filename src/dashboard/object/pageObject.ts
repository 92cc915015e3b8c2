import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import { Turns } from '../../core/turns';

export interface WantedObject {
  id: number;
  /** 1 for a device, 2 for a programme; both are tried when it isn't known. */
  kind?: 1 | 2;
  /** Already at hand, from a list or a tile. */
  object?: CloudObject;
}

/** The object of one page: a live copy of its own, there at once or as soon as it is found. */
export class PageObject {
  object: CloudObject | undefined;
  failure: unknown = undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly store: ObjectStore,
    private readonly wanted: WantedObject,
  ) {
    this.object = wanted.object && store.copyObject(wanted.object);
    makeAutoObservable<PageObject, 'store' | 'wanted' | 'turns'>(this, {
      object: observableRef,
      failure: observableRef,
      store: false,
      wanted: false,
      turns: false,
    });
  }

  /** Nothing has come of it for a minute. */
  get isLost(): boolean {
    return this.object !== undefined && this.store.isLost(this.object);
  }

  open(): void {
    if (this.object) this.store.openObject(this.object);
    else void this.find();
  }

  close(): void {
    this.turns.stop();
    if (this.object) this.store.closeObject(this.object);
  }

  private async find() {
    const turn = this.turns.next();
    try {
      const object = await this.store.fetchObject(this.wanted.id, this.wanted.kind);
      if (turn.isOver) return;
      this.store.openObject(object);
      runInAction(() => (this.object = object));
    } catch (failure) {
      if (!turn.isOver) runInAction(() => (this.failure = failure));
    }
  }
}
