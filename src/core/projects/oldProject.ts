import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ServerFailure } from '../api/errors';
import type { OldCabinetClient } from '../api/oldCabinet';
import { showRefusal } from '../api/showRefusal';
import type { NamedRecord } from '../lists/tables';
import { logLine } from '../log/logLine';
import type { ObjectRecord } from '../model/records/objectRecord';
import { parseObjectRecord } from '../model/records/parse';
import { holderOf, type ObjectHolder } from '../objects/objectHolder';
import type { ObjectStore } from '../objects/objectStore';
import { StaleAnswer, Turns } from '../turns';
import {
  defaultBox,
  type OldPlace,
  type OldPlan,
  type OldPlanObject,
  type PlacedProject,
  readOldPlan,
  writeOldPlan,
} from './oldPlan';

const pause = 10_000;

/** A change to the shown plan, and on saving to the cloud's, which another window may have changed meanwhile. */
type Edit = (plan: OldPlan) => Partial<OldPlan>;

/** An object on a plan. An object that the cloud doesn't list isn't drawn, but stays in the plan. */
export interface PlacedObject extends OldPlanObject {
  holder: ObjectHolder | undefined;
}

export interface OldProjectServices {
  oldCabinet: Pick<OldCabinetClient, 'legacyListItems' | 'projects'>;
  objects: Pick<ObjectStore, 'forHolders'>;
}

/** A project of the old cabinet: a picture, a map or a grid. It is polled every 10 seconds, and saved as a whole. */
export class OldProject {
  readonly id: number;
  /** Undefined until the project has loaded. */
  plan: OldPlan | undefined = undefined;
  /** Why the first load has failed. */
  failure: unknown = undefined;
  /** Whether the project has been deleted on another phone since it was loaded. */
  isGone = false;
  private readonly listedName: string;
  private holders: ReadonlyMap<number, ObjectHolder> = new Map();
  private isHeld = false;
  private isSaving = false;
  /** The unsaved edits. */
  private edits: Edit[] = [];
  private isAsking = false;
  private readonly turns = new Turns();

  constructor(
    private readonly services: OldProjectServices,
    { id, name }: Pick<NamedRecord, 'id' | 'name'>,
  ) {
    this.id = id;
    this.listedName = name;
    makeObservable<OldProject, 'holders'>(this, {
      plan: observableRef,
      failure: observableRef,
      isGone: observable,
      holders: observableRef,
      objects: computed,
    });
  }

  get name(): string {
    return this.plan?.name ?? this.listedName;
  }

  get objects(): readonly PlacedObject[] {
    return (this.plan?.objects ?? []).map((item) => ({ ...item, holder: this.holders.get(item.id) }));
  }

  get projects(): readonly PlacedProject[] {
    return this.plan?.projects ?? [];
  }

  /** Never rejects; `failure` tells the result. Does nothing while the plan is being changed here. */
  async load(): Promise<void> {
    if (this.isAsking || this.isHeld || this.isSaving) return;
    const turn = this.turns.next();
    this.isAsking = true;
    try {
      const copy = await this.fetch();
      if (!turn.isOver) runInAction(() => Object.assign(this, copy, { failure: undefined }));
    } catch (failure) {
      if (turn.isOver || failure instanceof StaleAnswer) return;
      logLine(`Project ${this.id} not loaded: ${failure}`);
      if (!this.plan) runInAction(() => (this.failure = failure));
    } finally {
      if (!turn.isOver) this.isAsking = false;
    }
  }

  /** Polls the cloud until the returned function is called. */
  follow(): () => void {
    return this.services.objects.forHolders.foreground.poll(pause, () => void this.load());
  }

  /** Adds objects side by side in the middle. Objects that are already on the plan stay where they are. */
  addObjects(records: readonly ObjectRecord[]): void {
    const { plan, holders, services } = this;
    const added = records.filter(({ id }) => !plan?.objects.some((item) => item.id === id));
    const hold = (record: ObjectRecord) => [record.id, holderOf(services.objects, record)] as const;
    runInAction(() => (this.holders = new Map([...holders, ...added.map(hold)])));
    const items = added.map(({ id }, at) => ({ id, x: Math.min(50 + 2 * at, 100), y: 50 }));
    this.change(({ objects }) => ({
      objects: [...objects, ...items.filter(({ id }) => !objects.some((item) => item.id === id))],
    }));
  }

  /** `spot` is the project's position on a map. */
  addProject({ id, name }: Pick<NamedRecord, 'id' | 'name'>, spot?: Pick<PlacedProject, 'lat' | 'lng'>): void {
    this.change(({ projects }) => ({
      projects: [...projects.filter((item) => item.id !== id), { id, name, ...defaultBox, ...spot }],
    }));
  }

  removeObject(id: number): void {
    this.change(({ objects }) => ({ objects: objects.filter((item) => item.id !== id) }));
  }

  removeProject(id: number): void {
    this.change(({ projects }) => ({ projects: projects.filter((item) => item.id !== id) }));
  }

  /** While the user drags something, the plan isn't replaced by the cloud's. */
  setDragging(isHeld: boolean): void {
    this.isHeld = isHeld;
    if (isHeld) this.dropLoad();
  }

  moveObject(id: number, place: OldPlace): void {
    this.change(({ objects }) => ({ objects: objects.map((item) => (item.id === id ? { ...item, ...place } : item)) }));
  }

  /** Moves another project's box, or changes its size. */
  moveProject(id: number, changes: Partial<Omit<PlacedProject, 'id'>>): void {
    this.change(({ projects }) => ({
      projects: projects.map((item) => (item.id === id ? { ...item, ...changes } : item)),
    }));
  }

  /** Shows a plan that the caller saves, and drops a load in flight, which would be stale. */
  replacePlan(plan: OldPlan): void {
    this.dropLoad();
    runInAction(() => (this.plan = plan));
  }

  private change(edit: Edit) {
    if (!this.plan) return;
    this.replacePlan({ ...this.plan, ...edit(this.plan) });
    this.edits.push(edit);
    void this.save();
  }

  /** Saves one after another, since each save replaces the whole plan. Goes on after the project or the app is left. */
  private async save() {
    if (this.isSaving) return;
    this.isSaving = true;
    const endWork = this.services.objects.forHolders.foreground.keepActive();
    let hasFailed = false;
    const { projects } = this.services.oldCabinet;
    while (this.edits.length) {
      const edits = this.edits.splice(0);
      try {
        const now = readOldPlan(await projects.get(this.id));
        const plan = edits.reduce((before, edit) => ({ ...before, ...edit(before) }), now);
        await projects.change(this.id, writeOldPlan(plan));
      } catch (failure) {
        hasFailed = true;
        this.tell(failure);
      }
    }
    endWork();
    this.isSaving = false;
    // Shows the cloud's plan again.
    if (hasFailed) await this.load();
  }

  private dropLoad() {
    this.turns.stop();
    this.isAsking = false;
  }

  private async fetch() {
    const { oldCabinet, objects: store } = this.services;
    const json = await oldCabinet.projects.get(this.id).catch(async (failure: unknown) => {
      if (this.plan && failure instanceof ServerFailure) {
        const known = await oldCabinet.projects.names([this.id]);
        runInAction(() => (this.isGone = !known.has(this.id)));
      }
      throw failure;
    });
    const plan = readOldPlan(json);
    const ids = plan.objects.map(({ id }) => id);
    const askedAt = performance.now();
    const [records, names] = await Promise.all([
      ids.length
        ? oldCabinet.legacyListItems('objects/list', {
            start: 0,
            amount: ids.length,
            filter: { id_object: ids },
            onlySessionNotice: true,
          })
        : [],
      oldCabinet.projects.names(plan.projects.map(({ id }) => id)),
    ]);
    const holders = records.map((json) => {
      const holder = holderOf(store, parseObjectRecord(json));
      holder.applySnapshot(json, askedAt);
      return [holder.id, holder] as const;
    });
    const projects = plan.projects.map((item) => ({ ...item, name: names.get(item.id) ?? item.name }));
    return { plan: { ...plan, projects }, holders: new Map(holders) };
  }

  private tell(failure: unknown) {
    if (failure instanceof StaleAnswer) return;
    logLine(`Project ${this.id} not saved: ${failure}`);
    showRefusal(this.services.objects.forHolders.notices, failure);
  }
}
