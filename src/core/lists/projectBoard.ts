import { computed, makeObservable, observableRef } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import { Loading } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import type { Feeds, FeedSource } from './feeds';
import { ObjectBoard, type ObjectOpener } from './objectBoard';
import { integerIn, rootOf } from './pictureContent';

const pictureLimit = 20_000;
const onMap = 2;

export interface Project {
  id: number;
  name: string;
  /** 1: on a picture, 2: on a map. */
  type: number;
  /** The file name of its picture. */
  background: string;
  json: JsonMap;
}

/** Shows an object, or leads to another project. */
export interface ProjectTile {
  id: number;
  object: CloudObject | undefined;
  project: Project | undefined;
  x: number;
  y: number;
  json: JsonMap;
}

/** One project: objects on a plan or a map. Its items are the objects of its tiles. */
export class ProjectBoard extends ObjectBoard {
  project: Project | undefined = undefined;
  tiles: readonly ProjectTile[] = [];
  readonly picture: Loading<Blob>;
  private download = new AbortController();
  /** Tiles for whose objects the stream was opened anew. */
  private readonly asked = new Set<number>();

  constructor(
    feeds: Feeds,
    store: ObjectOpener,
    readonly id: number,
    private readonly newCabinet: Pick<NewCabinetClient, 'version' | 'download' | 'v3Call'>,
  ) {
    super(feeds, store, ['projects', 'tiles']);
    this.picture = new Loading(() => this.fetchPicture());
    makeObservable(this, { project: observableRef, tiles: observableRef, hasPicture: computed, plan: computed });
  }

  /** Whether there is a plan to show. */
  get hasPicture(): boolean {
    return this.project !== undefined && this.project.type !== onMap && this.project.background !== '';
  }

  /** The plan to show. An old one doesn't stand in for one that can't be had. */
  get plan(): Blob | undefined {
    return this.hasPicture && this.picture.state !== 'failed' ? this.picture.value : undefined;
  }

  /** The page can't draw the plan. */
  refusePlan(): void {
    this.picture.refuse(new FormatFailure('The plan is no picture'));
  }

  /** Puts an object or another project on the plan; the tile comes by the stream. */
  async add(
    tile: { name: string; x: number; y: number } & ({ object_id: number } | { project_id: number }),
  ): Promise<void> {
    await this.newCabinet.v3Call(`projects/${this.id}/`, 'POST', tile);
  }

  override close(): void {
    super.close();
    this.picture.close();
    this.download.abort();
  }

  override apply(type: string, body: JsonMap): void {
    const updates = Array.isArray(body.updates) ? body.updates : isJsonMap(body.updates) ? [body.updates] : [];
    const projects = body.projects ?? (isJsonMap(body.project) ? { [this.id]: body.project } : undefined);
    super.apply(type, {
      ...body,
      updates: updates.map((update) => this.readdress(update)),
      ...(projects && { projects }),
    });
  }

  protected source(): FeedSource {
    return { path: `projects/${this.id}/` };
  }

  protected arrange(type: string, body: JsonMap): void {
    const { project: before, content } = this;
    const projects = new Map(Array.from(content.records('projects'), ([id, json]) => [id, readProject(id, json)]));
    const objects = new Map(content.objects.map((object) => [object.id, object]));
    this.project = projects.get(this.id) ?? before;
    this.tiles = Array.from(content.records('tiles'), ([id, json]) => ({
      id,
      object: objects.get(integerIn(json, 'object_id') ?? -1),
      project: projects.get(integerIn(json, 'project_id') ?? -1),
      x: readJsonPath(['x'], json, 'number') ?? 0,
      y: readJsonPath(['y'], json, 'number') ?? 0,
      json,
    }));
    this.publish(
      this.tiles.flatMap(({ object }) => object ?? []),
      false,
    );
    const isOther = before?.type !== this.project?.type || before?.background !== this.project?.background;
    const isDue = isOther || (type === 'create' && this.picture.state === 'failed') || this.hasNewPicture(body);
    if (isDue && this.hasPicture) void this.picture.load();
    if (type === 'add' && this.newCabinet.version === 'v3') this.askForObjects();
  }

  /** A v3 stream needn't bring the objects of new tiles, but a new one does. */
  private askForObjects() {
    const lacking = this.tiles.filter(
      ({ id, object, json }) => !object && integerIn(json, 'object_id') !== undefined && !this.asked.has(id),
    );
    for (const { id } of lacking) this.asked.add(id);
    if (lacking.length) queueMicrotask(() => void this.reload());
  }

  /** The file name may be the same as before. */
  private hasNewPicture({ updates }: JsonMap): boolean {
    return (readJsonPath([], updates, 'list') ?? []).some(
      (update) =>
        isJsonMap(update) &&
        rootOf(update) === 'projects' &&
        readJsonPath(['instance', 'id'], update, 'integer') === this.id &&
        memberOf(update) === 'background',
    );
  }

  /** The cloud names a moved tile as if it were a project. */
  private readdress(update: Json): Json {
    const id = readJsonPath(['instance', 'id'], update, 'integer') ?? -1;
    if (!isJsonMap(update) || rootOf(update) !== 'projects' || !this.content.records('tiles').has(id)) return update;
    const isTile = ['x', 'y'].includes(memberOf(update)) || !this.content.records('projects').has(id);
    return isTile ? { ...update, instance: { root: 'tiles', id } } : update;
  }

  private async fetchPicture(): Promise<Blob> {
    this.download.abort();
    this.download = new AbortController();
    const { signal } = this.download;
    const options = { signal, quiet: true, timeout: pictureLimit };
    const { bytes } = await this.newCabinet.download(`projects/${this.id}/image`, undefined, options);
    // Pixels tell their format themselves.
    return new Blob([bytes], { type: /\.svg$/i.test(this.project?.background ?? '') ? 'image/svg+xml' : '' });
  }
}

const memberOf = ({ jsonpath, key = '' }: JsonMap) => parsePatchPath(String(jsonpath))[0] ?? String(key);

const readProject = (id: number, json: JsonMap): Project => ({
  id,
  name: readJsonPath(['name'], json, 'text') ?? '',
  type: integerIn(json, 'type') ?? 1,
  background: readJsonPath(['background'], json, 'text') ?? '',
  json,
});
