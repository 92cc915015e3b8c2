import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { httpStatusFailure, notFound } from '../../core/api/errors';
import { retryInForeground } from '../../core/loading';
import type { ObjectKind } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import { Turns } from '../../core/turns';

export interface ObjectTarget {
  id: number;
  /** If missing, both kinds are tried. */
  kind?: ObjectKind;
  /** From a list or a tile, to show at once. */
  object?: CloudObject;
}

const goneFailure = httpStatusFailure(404, { error: notFound });

/** The live object of one page, copied from the caller's or fetched by id. */
export class PageObject {
  private loadedObject: CloudObject | undefined;
  private loadFailure: unknown = undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly store: ObjectStore,
    private readonly target: ObjectTarget,
  ) {
    this.loadedObject = target.object && this.copyListed(target.object);
    makeAutoObservable<PageObject, 'loadedObject' | 'loadFailure' | 'store' | 'target' | 'turns'>(this, {
      loadedObject: observableRef,
      loadFailure: observableRef,
      store: false,
      target: false,
      turns: false,
    });
  }

  /** Undefined until the object is loaded, and after it was deleted. */
  get object(): CloudObject | undefined {
    return this.loadedObject?.isGone ? undefined : this.loadedObject;
  }

  get failure(): unknown {
    return this.loadedObject?.isGone ? goneFailure : this.loadFailure;
  }

  /** The connection for updates has been lost for a minute. */
  get isLost(): boolean {
    const object = this.loadedObject;
    // The connection begins when the object is opened, which counts as its first change.
    return !!object?.revision && this.store.isLost(object);
  }

  open(): void {
    if (this.loadedObject) this.store.openObject(this.loadedObject);
    else void this.load();
  }

  close(): void {
    this.turns.stop();
    if (this.loadedObject) this.store.closeObject(this.loadedObject);
  }

  readonly retry = () => {
    if (this.loadedObject) return;
    this.loadFailure = undefined;
    void this.load();
  };

  /** Copies an object with its controller, so that the page tells at once if that is offline. */
  private copyListed(object: CloudObject): CloudObject {
    const copy = this.store.copyObject(object);
    const system = object.isSystem ? undefined : object.relatedObjects.find(({ id }) => id === object.systemId);
    if (system) copy.relatedObjects = [this.store.copyObject(system)];
    return copy;
  }

  private async load() {
    const turn = this.turns.next();
    try {
      const object = await retryInForeground(() => this.store.fetchObject(this.target.id, this.target.kind), turn);
      if (turn.isOver) return;
      this.store.openObject(object);
      runInAction(() => {
        this.loadedObject = object;
        this.loadFailure = undefined;
      });
    } catch (failure) {
      if (!turn.isOver) runInAction(() => (this.loadFailure = failure));
    }
  }
}
