import { makeAutoObservable, observableRef, runInAction, when } from 'mobx';
import { DoubtFailure } from '../../core/api/errors';
import { failureText } from '../../core/api/errorTexts';
import type { Foreground } from '../../core/api/foreground';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { logLine } from '../../core/log/logLine';
import type { ProjectBoard } from '../../core/projects/projectBoard';
import type { Projects } from '../../core/projects/projects';
import { catalogText } from '../../core/texts/catalogTexts';
import { StaleAnswer } from '../../core/turns';
import type { Position } from '../../ui/fields/position';
import { centreOf } from './mapViewport';

/** The cloud's types of projects: with a plan, which may have a picture, or on a map. */
export const projectTypes = { picture: 1, map: 2 };

/** How long a save waits for changes by others. None arrive once the project's page was left. In milliseconds. */
const reloadTimeout = 5_000;

type Changes = Pick<ProjectDraft, 'name' | 'type' | 'showsNames' | 'hasColour' | 'colour' | 'contrast' | 'newCentre'>;

/** The user's changes to a project. None takes effect before the cloud has accepted all. */
export class ProjectDraft {
  /** Replaces the project's current picture. */
  newPicture: File | undefined = undefined;
  dropsPicture = false;
  isBusy = false;
  error: string | undefined = undefined;
  /** The changed values. All others follow the project, which others may change meanwhile. */
  private changes: Partial<Changes> = {};
  /** Created by an earlier attempt. */
  private createdId: number | undefined;

  constructor(
    private readonly projects: Projects,
    private readonly foreground: Pick<Foreground, 'keepActive'>,
    /** Undefined for a new project. */
    private readonly board?: ProjectBoard,
  ) {
    makeAutoObservable<ProjectDraft, 'changes' | 'projects' | 'foreground' | 'board' | 'createdId'>(this, {
      changes: observableRef,
      projects: false,
      foreground: false,
      board: false,
      createdId: false,
    });
  }

  get isNew(): boolean {
    return !this.board;
  }

  get name(): string {
    return this.changes.name ?? this.board?.project?.name ?? '';
  }

  get type(): number {
    return this.changes.type ?? this.board?.project?.type ?? projectTypes.picture;
  }

  get showsNames(): boolean {
    return this.changes.showsNames ?? readJsonPath(['names'], this.settings, 'boolean') ?? true;
  }

  get hasColour(): boolean {
    return this.changes.hasColour ?? this.storedColour !== '';
  }

  get colour(): string {
    return this.changes.colour ?? (this.storedColour || '#E8EAEE');
  }

  /** The look of the map, from 1 (the usual one) to 3. */
  get contrast(): number {
    return this.changes.contrast ?? readJsonPath(['contrast'], this.settings, 'integer') ?? 1;
  }

  /** The new centre, if the user has set one. */
  get newCentre(): Position | undefined {
    return this.changes.newCentre;
  }

  get hasPlan(): boolean {
    return this.type !== projectTypes.map;
  }

  get hasPicture(): boolean {
    return this.newPicture !== undefined || (!!this.board?.project?.background && !this.dropsPicture);
  }

  get centre(): Position | undefined {
    return this.newCentre ?? centreOf(this.board?.project?.json);
  }

  get isColourValid(): boolean {
    return /^#[\da-f]{6}$/i.test(this.colour);
  }

  change(changes: Partial<Changes>): void {
    this.changes = { ...this.changes, ...changes };
    this.error = undefined;
  }

  setPicture(picture: File | undefined): void {
    this.newPicture = picture;
    this.dropsPicture = !picture;
    this.error = undefined;
  }

  /** Saves all changes, and returns the project's id. After a failure, `error` is set instead. */
  async save(): Promise<number | undefined> {
    if (this.isBusy || !this.name.trim() || (this.hasPlan && this.hasColour && !this.isColourValid)) return undefined;
    this.isBusy = true;
    this.error = undefined;
    const endWork = this.foreground.keepActive();
    try {
      return await (this.board ? this.saveChanges(this.board) : this.create());
    } catch (failure) {
      // A newer picture has replaced this one.
      if (failure instanceof StaleAnswer) return undefined;
      logLine(`Projects: проект не сохранён: ${failure}`);
      const key = this.isNew ? 'createFail' : 'saveFail';
      const text = failure instanceof DoubtFailure ? failureText(failure) : catalogText(`controllers.projects.${key}`);
      runInAction(() => (this.error = text));
      return undefined;
    } finally {
      endWork();
      runInAction(() => (this.isBusy = false));
    }
  }

  private get settings(): JsonMap {
    return readJsonPath(['settings'], this.board?.project?.json, 'map') ?? {};
  }

  private get storedColour(): string {
    return readJsonPath(['color'], this.settings, 'text') ?? '';
  }

  private async create(): Promise<number> {
    this.createdId ??= await this.projects.createProject(this.name.trim(), this.type);
    return this.createdId;
  }

  private async saveChanges(board: ProjectBoard): Promise<number> {
    // Sends all settings, so it first waits for changes made by others while the app was away.
    await when(() => !board.isLoading, { timeout: reloadTimeout }).catch(() => {});
    await board.saves.run(() => {
      const look: JsonMap = this.hasPlan ? { color: this.hasColour ? this.colour : '' } : { contrast: this.contrast };
      const settings = { ...this.settings, names: this.showsNames, ...look };
      return board.change({ name: this.name.trim(), type: this.type, settings });
    });
    if (!this.hasPlan) return this.saveCentre(board);
    const oldBackground = board.project?.background;
    if (this.newPicture) {
      await this.projects.uploadProjectImage(board.id, withType(this.newPicture));
      // The board may have missed the event while the app was away, and the file name can be the old one.
      if (!board.isClosed) void board.loadPicture();
    } else if (this.dropsPicture && oldBackground) await this.projects.deleteProjectFile(board.id, oldBackground);
    else return board.id;
    this.newPicture = undefined;
    this.dropsPicture = false;
    await board.reload();
    return board.id;
  }

  private async saveCentre(board: ProjectBoard): Promise<number> {
    if (this.newCentre) {
      const { latitude: lat, longitude: lng } = this.newCentre;
      const zoom = readJsonPath(['zoom'], board.project?.json, 'map');
      await board.change({ zoom: { ...zoom, map: { lat, lng } } });
    }
    return board.id;
  }
}

/** Adds the type of the picture, which some phones leave out. */
function withType(picture: File): Blob {
  if (picture.type) return picture;
  const [, ending = ''] = /\.(png|gif)$/i.exec(picture.name) ?? [];
  return new Blob([picture], { type: `image/${ending.toLowerCase() || 'jpeg'}` });
}
