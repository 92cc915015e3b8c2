import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { httpStatusFailure, notFound } from '../../core/api/errors';
import { retryInForeground } from '../../core/loading';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import { Turns } from '../../core/turns';

export interface WantedObject {
  id: number;
  /** 1 for a device, 2 for a programme; without it, both are tried. */
  kind?: 1 | 2;
  /** From a list or a tile, to show at once. */
  object?: CloudObject;
}

const gone = httpStatusFailure(404, { error: notFound });

/** The live object of one page, copied from the caller's or fetched by id. */
export class PageObject {
  private found: CloudObject | undefined;
  private failed: unknown = undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly store: ObjectStore,
    private readonly wanted: WantedObject,
  ) {
    this.found = wanted.object && store.copyObject(wanted.object);
    makeAutoObservable<PageObject, 'found' | 'failed' | 'store' | 'wanted' | 'turns'>(this, {
      found: observableRef,
      failed: observableRef,
      store: false,
      wanted: false,
      turns: false,
    });
  }

  /** Undefined until the object is loaded, and after it was deleted. */
  get object(): CloudObject | undefined {
    return this.found?.isGone ? undefined : this.found;
  }

  get failure(): unknown {
    return this.found?.isGone ? gone : this.failed;
  }

  /** The connection for updates has been lost for a minute. */
  get isLost(): boolean {
    return this.found !== undefined && this.store.isLost(this.found);
  }

  open(): void {
    if (this.found) this.store.openObject(this.found);
    else void this.find();
  }

  close(): void {
    this.turns.stop();
    if (this.found) this.store.closeObject(this.found);
  }

  readonly findAgain = () => {
    if (!this.found) void this.find();
  };

  private async find() {
    const turn = this.turns.next();
    try {
      const object = await retryInForeground(() => this.store.fetchObject(this.wanted.id, this.wanted.kind), turn);
      if (turn.isOver) return;
      this.store.openObject(object);
      runInAction(() => {
        this.found = object;
        this.failed = undefined;
      });
    } catch (failure) {
      if (!turn.isOver) runInAction(() => (this.failed = failure));
    }
  }
}
