import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { orDoubt } from '../../../core/api/errors';
import type { Foreground } from '../../../core/api/foreground';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { refusalText } from '../../../core/api/tellRefusal';
import { readJsonPath } from '../../../core/json/read';
import type { NamedRecord } from '../../../core/lists/tables';
import { logLine } from '../../../core/log/logLine';
import {
  onMap,
  onPicture,
  type OldPlan,
  readOldPlan,
  writeNewPlan,
  writeOldPlan,
} from '../../../core/projects/oldPlan';
import type { OldProject } from '../../../core/projects/oldProject';

type Settings = Pick<OldPlan, 'name' | 'type' | 'isMain' | 'showsNames' | 'centre'>;

interface DraftServices {
  oldCabinet: Pick<OldCabinetClient, 'projects' | 'uploadImage'>;
  foreground: Pick<Foreground, 'keepActive'>;
}

/** What the user is changing of a project. Nothing of it counts before the cloud has taken all. */
export class OldDraft {
  newPicture: File | undefined = undefined;
  isBusy = false;
  error: string | undefined = undefined;
  private news: Partial<OldPlan> = {};
  /** Made by an earlier attempt. */
  private createdId: number | undefined = undefined;

  constructor(
    private readonly services: DraftServices,
    newName: string,
    /** None for a new project. */
    private readonly project?: OldProject,
    /** The pictures that are still going up, by their projects. */
    private readonly uploads = new Map<number, AbortController>(),
  ) {
    this.before = project?.plan ?? {
      name: newName,
      type: onPicture,
      isMain: false,
      showsNames: false,
      picture: {},
      objects: [],
      projects: [],
    };
    makeAutoObservable<OldDraft, 'news' | 'services' | 'project' | 'uploads' | 'createdId'>(this, {
      before: false,
      newPicture: observableRef,
      news: observableRef,
      services: false,
      project: false,
      uploads: false,
      createdId: false,
    });
  }

  readonly before: OldPlan;

  get plan(): OldPlan {
    return { ...this.before, ...this.news };
  }

  change(news: Partial<Settings>): void {
    this.news = { ...this.news, ...news };
    this.error = undefined;
  }

  takePicture(picture: File): void {
    this.newPicture = picture;
    this.error = undefined;
  }

  /** The project once all is saved. After a failure only `error` tells. */
  async save(): Promise<Pick<NamedRecord, 'id' | 'name'> | undefined> {
    if (this.isBusy || !this.plan.name.trim()) return undefined;
    this.isBusy = true;
    this.error = undefined;
    const endWork = this.services.foreground.keepActive();
    try {
      await this.upload();
      const id = this.project ? await this.saveAll(this.project) : await this.create();
      return { id, name: this.plan.name };
    } catch (failure) {
      logLine(`Project not saved: ${failure}`);
      runInAction(() => (this.error = refusalText(failure)));
      return undefined;
    } finally {
      endWork();
      runInAction(() => (this.isBusy = false));
    }
  }

  private async upload() {
    if (!this.newPicture || this.plan.type !== onPicture) return;
    const upload = new AbortController();
    if (this.project) {
      // One that is still on its way, though its page was left, would take the place of this one.
      this.uploads.get(this.project.id)?.abort();
      this.uploads.set(this.project.id, upload);
    }
    const { signal } = upload;
    const answer = await this.services.oldCabinet.uploadImage(this.newPicture, signal).catch((failure: unknown) => {
      if (!signal.aborted) throw failure;
    });
    const picture = answer && { src: readJsonPath(['path_with_file'], answer, 'text'), id: answer.id_image };
    runInAction(() => {
      if (picture) this.news = { ...this.news, picture };
      this.newPicture = undefined;
    });
  }

  private async create(): Promise<number> {
    const { projects } = this.services.oldCabinet;
    const { plan, createdId } = this;
    this.createdId ??= await projects.set(undefined, writeNewPlan(plan)).catch(orDoubt);
    // Only a project that is there can show names, and it may have been written differently before.
    if (createdId !== undefined || (plan.showsNames && plan.type !== onMap))
      await projects.change(this.createdId, writeOldPlan(plan));
    return this.createdId;
  }

  private async saveAll(project: OldProject): Promise<number> {
    const { projects } = this.services.oldCabinet;
    const { id } = project;
    // Something may have been put on it meanwhile, or taken off.
    const now = readOldPlan(await projects.get(id));
    const plan = { ...now, ...this.news };
    if (plan.name !== now.name) await projects.rename(id, plan.name);
    await projects.change(id, writeOldPlan(plan));
    if (plan.type !== now.type) await projects.changeType(id, plan.type);
    if (plan.isMain && !now.isMain) await projects.makeMain(id);
    // The cloud keeps other projects on it by their ids; what they are called is known here.
    const names = new Map(project.projects.map((item) => [item.id, item.name]));
    project.take({
      ...plan,
      projects: plan.projects.map((item) => ({ ...item, name: names.get(item.id) ?? item.name })),
    });
    return id;
  }
}
