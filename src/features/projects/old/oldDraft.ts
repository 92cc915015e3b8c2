import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure, rethrowAsDoubt } from '../../../core/api/errors';
import type { Foreground } from '../../../core/api/foreground';
import type { OldCabinetClient } from '../../../core/api/oldCabinet';
import { refusalText } from '../../../core/api/showRefusal';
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
} from '../../../core/projects/old/oldPlan';
import type { OldProject } from '../../../core/projects/old/oldProject';
import { type PictureUploads, replaceUpload } from '../../../core/projects/pictureUploads';
import { placeOnMap } from '../mapViewport';

type Settings = Pick<OldPlan, 'name' | 'type' | 'isMain' | 'showsNames' | 'centre'>;

interface DraftServices {
  oldCabinet: Pick<OldCabinetClient, 'projects' | 'uploadImage'>;
  foreground: Pick<Foreground, 'keepActive'>;
}

/** The user's changes to a project. None takes effect before the cloud has accepted all. */
export class OldDraft {
  /** The plan without the changes. */
  readonly storedPlan: OldPlan;
  newPicture: File | undefined = undefined;
  isBusy = false;
  error: string | undefined = undefined;
  private changes: Partial<OldPlan> = {};
  /** Created by an earlier attempt. */
  private createdId: number | undefined = undefined;

  constructor(
    private readonly services: DraftServices,
    newName: string,
    /** Undefined for a new project. */
    private readonly project?: OldProject,
    private readonly uploads: PictureUploads = new Map(),
  ) {
    this.storedPlan = project?.plan ?? {
      name: newName,
      type: onPicture,
      isMain: false,
      showsNames: false,
      picture: {},
      objects: [],
      projects: [],
    };
    makeAutoObservable<OldDraft, 'changes' | 'services' | 'project' | 'uploads' | 'createdId'>(this, {
      storedPlan: false,
      newPicture: observableRef,
      changes: observableRef,
      services: false,
      project: false,
      uploads: false,
      createdId: false,
    });
  }

  get plan(): OldPlan {
    return { ...this.storedPlan, ...this.changes };
  }

  change(changes: Partial<Settings>): void {
    this.changes = { ...this.changes, ...changes };
    this.error = undefined;
  }

  setPicture(picture: File): void {
    this.newPicture = picture;
    this.error = undefined;
  }

  /** Saves all changes, and returns the project. After a failure, `error` is set instead. */
  async save(): Promise<Pick<NamedRecord, 'id' | 'name'> | undefined> {
    if (this.isBusy || !this.plan.name.trim()) return undefined;
    this.isBusy = true;
    this.error = undefined;
    const endWork = this.services.foreground.keepActive();
    try {
      if (this.newPicture && this.plan.type === onPicture) await this.uploadPicture(this.newPicture);
      const { project } = this;
      const id = project ? await project.saves.run(() => this.saveChanges(project)) : await this.create();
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

  /** Uploads the plan's new picture. It is dropped if the user, on a later visit, uploads another one meanwhile. */
  private async uploadPicture(file: File) {
    const signal = this.project && replaceUpload(this.uploads, this.project.id);
    const answer = await this.services.oldCabinet.uploadImage(file, signal).catch((failure: unknown) => {
      if (!signal?.aborted) throw failure;
    });
    const picture = answer && { src: readJsonPath(['path_with_file'], answer, 'text'), id: answer.id_image };
    // Otherwise the plan would lose its old picture.
    if (picture && !picture.src) throw new FormatFailure('No name of the picture in the answer');
    runInAction(() => {
      if (picture) this.changes = { ...this.changes, picture };
      this.newPicture = undefined;
    });
  }

  private async create(): Promise<number> {
    const { projects } = this.services.oldCabinet;
    const { plan } = this;
    const isRetry = this.createdId !== undefined;
    this.createdId ??= await projects.set(undefined, writeNewPlan(plan)).catch(rethrowAsDoubt);
    // A new project can't show names yet, and an earlier attempt may have created it with older values.
    if (isRetry || (plan.showsNames && plan.type !== onMap)) await projects.change(this.createdId, writeOldPlan(plan));
    return this.createdId;
  }

  private async saveChanges(project: OldProject): Promise<number> {
    const { projects } = this.services.oldCabinet;
    const { id } = project;
    // Elements may have been added or removed elsewhere meanwhile.
    const currentPlan = readOldPlan(await projects.get(id));
    const plan = placeProjects({ ...currentPlan, ...this.changes });
    if (plan.name !== currentPlan.name) await projects.rename(id, plan.name);
    await projects.change(id, writeOldPlan(plan));
    if (plan.type !== currentPlan.type) await projects.changeType(id, plan.type);
    project.replacePlan(plan);
    return id;
  }
}

/**
 * Puts other projects that come from a picture or a grid, and so have no place on earth, in the middle of the map. As
 * long as the user has chosen no part of the map, they have to wait: nobody can move them afterwards.
 */
function placeProjects(plan: OldPlan): OldPlan {
  const { type, centre, projects } = plan;
  if (type !== onMap || !centre || (!centre.lat && !centre.lng)) return plan;
  const viewport = { centre: { latitude: centre.lat, longitude: centre.lng }, zoom: centre.zoom };
  const placedProjects = projects.map((item, index) => {
    if (item.lat || item.lng) return item;
    const { x: lng, y: lat } = placeOnMap(viewport, index, projects.length);
    return { ...item, lat, lng };
  });
  return { ...plan, projects: placedProjects };
}
