import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ServerFailure } from '../../api/errors';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { showRefusal } from '../../api/showRefusal';
import type { NamedRecord } from '../../lists/tables';
import { logLine } from '../../log/logLine';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { parseObjectRecord } from '../../model/old/records/parse';
import type { ObjectStore } from '../../objects/objectStore';
import { holderOf, type ObjectHolder } from '../../objects/old/objectHolder';
import { Queue } from '../../settings/storing';
import { StaleAnswer } from '../../turns';
import {
  defaultBox,
  type OldPlace,
  type OldPlan,
  type OldPlanObject,
  type PlacedProject,
  readOldPlan,
  writeOldPlan,
} from './oldPlan';

const pollInterval = 10_000;

/** A change to the shown plan and, on saving, to the cloud's, which another window may have changed meanwhile. */
type Edit = (plan: OldPlan) => Partial<OldPlan>;

const applyEdits = (plan: OldPlan, edits: readonly Edit[]) =>
  edits.reduce((before, edit) => ({ ...before, ...edit(before) }), plan);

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
  /** Why the first load has failed. */
  failure: unknown = undefined;
  /** Whether the project has been deleted on another phone since it was loaded. */
  isGone = false;
  private readonly listedName: string;
  private holders: ReadonlyMap<number, ObjectHolder> = new Map();
  /** The cloud's plan, as far as known. */
  private storedPlan: OldPlan | undefined = undefined;
  /** The user's edits that the cloud hasn't accepted yet. */
  private unsavedEdits: readonly Edit[] = [];
  private isLoading = false;

  constructor(
    private readonly services: OldProjectServices,
    { id, name }: Pick<NamedRecord, 'id' | 'name'>,
    /** Runs all saves of projects. Each replaces a whole plan that it has read before, so two at once would lose one. */
    readonly saves = new Queue(),
  ) {
    this.id = id;
    this.listedName = name;
    makeObservable<OldProject, 'holders' | 'storedPlan' | 'unsavedEdits'>(this, {
      storedPlan: observableRef,
      unsavedEdits: observableRef,
      plan: computed,
      failure: observableRef,
      isGone: observable,
      holders: observableRef,
      objects: computed,
    });
  }

  /** Undefined until the project has loaded. */
  get plan(): OldPlan | undefined {
    return this.storedPlan && applyEdits(this.storedPlan, this.unsavedEdits);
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

  /** Never rejects; `failure` tells the result. */
  async load(): Promise<void> {
    if (this.isLoading || this.unsavedEdits.length) return;
    this.isLoading = true;
    const { storedPlan } = this;
    try {
      const fetched = await this.fetch();
      // A response from before a change here is stale.
      if (this.storedPlan === storedPlan && !this.unsavedEdits.length)
        runInAction(() => {
          this.storedPlan = fetched.plan;
          this.holders = fetched.holders;
          this.failure = undefined;
        });
    } catch (failure) {
      if (failure instanceof StaleAnswer) return;
      logLine(`Project ${this.id} not loaded: ${failure}`);
      if (!this.storedPlan) runInAction(() => (this.failure = failure));
    } finally {
      this.isLoading = false;
    }
  }

  /** Polls the cloud until the returned function is called. */
  follow(): () => void {
    return this.services.objects.forHolders.foreground.poll(pollInterval, () => void this.load());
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

  moveObject(id: number, place: OldPlace): void {
    this.change(({ objects }) => ({ objects: objects.map((item) => (item.id === id ? { ...item, ...place } : item)) }));
  }

  /** Moves another project's box, or changes its size. */
  moveProject(id: number, changes: Partial<Omit<PlacedProject, 'id'>>): void {
    this.change(({ projects }) => ({
      projects: projects.map((item) => (item.id === id ? { ...item, ...changes } : item)),
    }));
  }

  /** Shows or hides the names of the objects on the plan. */
  showNames(showsNames: boolean): void {
    this.change(() => ({ showsNames }));
  }

  /** Makes this the project that the app opens at its start. */
  async makeMain(): Promise<void> {
    const { oldCabinet, objects } = this.services;
    const setMain = (isMain: boolean) => runInAction(() => (this.storedPlan = { ...this.storedPlan!, isMain }));
    setMain(true);
    try {
      await this.saves.run(() => oldCabinet.projects.makeMain(this.id));
    } catch (failure) {
      setMain(false);
      showRefusal(objects.forHolders.notices, failure);
      // Perhaps only the response was lost.
      void this.load();
    }
  }

  /** Shows a plan that the caller has saved. It has only the ids of other projects, so their known names stay. */
  replacePlan(plan: OldPlan): void {
    const names = new Map(this.projects.map((item) => [item.id, item.name]));
    const projects = plan.projects.map((item) => ({ ...item, name: names.get(item.id) ?? item.name }));
    runInAction(() => (this.storedPlan = { ...plan, projects }));
  }

  private change(edit: Edit) {
    if (!this.storedPlan) return;
    const isSaving = this.unsavedEdits.length > 0;
    runInAction(() => (this.unsavedEdits = [...this.unsavedEdits, edit]));
    if (!isSaving) void this.save();
  }

  /** Saves one after another, since each save replaces the whole plan. Goes on after the project or the app is left. */
  private async save() {
    const endWork = this.services.objects.forHolders.foreground.keepActive();
    let hasFailed = false;
    while (this.unsavedEdits.length) {
      const { unsavedEdits } = this;
      const isSaved = await this.send(unsavedEdits);
      runInAction(() => {
        if (isSaved) this.storedPlan = applyEdits(this.storedPlan!, unsavedEdits);
        this.unsavedEdits = this.unsavedEdits.slice(unsavedEdits.length);
      });
      hasFailed ||= !isSaved;
    }
    endWork();
    // Perhaps only a response was lost.
    if (hasFailed) void this.load();
  }

  /** Applies edits to the cloud's plan, which another phone may have changed. Returns whether this succeeded. */
  private async send(edits: readonly Edit[]): Promise<boolean> {
    const { projects } = this.services.oldCabinet;
    try {
      await this.saves.run(async () => {
        const now = readOldPlan(await projects.get(this.id));
        await projects.change(this.id, writeOldPlan(applyEdits(now, edits)));
      });
      return true;
    } catch (failure) {
      if (failure instanceof StaleAnswer) return false;
      logLine(`Project ${this.id} not saved: ${failure}`);
      showRefusal(this.services.objects.forHolders.notices, failure);
      return false;
    }
  }

  private async fetch() {
    const { oldCabinet, objects: store } = this.services;
    const json = await oldCabinet.projects.get(this.id).catch(async (failure: unknown) => {
      if (this.storedPlan && failure instanceof ServerFailure) {
        const existingNames = await oldCabinet.projects.names([this.id]);
        runInAction(() => (this.isGone = !existingNames.has(this.id)));
      }
      throw failure;
    });
    const plan = readOldPlan(json);
    const ids = plan.objects.map(({ id }) => id);
    const requestedAt = performance.now();
    const [records, names] = await Promise.all([
      ids.length
        ? oldCabinet.legacyListItems('objects/list', {
            start: 0,
            amount: ids.length,
            filter: { id_object: ids },
            quiet: 'exceptSessionEnd',
          })
        : [],
      oldCabinet.projects.names(plan.projects.map(({ id }) => id)),
    ]);
    const holders = records.map((json) => {
      const holder = holderOf(store, parseObjectRecord(json));
      holder.applySnapshot(json, requestedAt);
      return [holder.id, holder] as const;
    });
    const projects = plan.projects.map((item) => ({ ...item, name: names.get(item.id) ?? item.name }));
    return { plan: { ...plan, projects }, holders: new Map(holders) };
  }
}
