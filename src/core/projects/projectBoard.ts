import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { entriesInOrder, putMember, removeMember } from '../json/order';
import { parsePatchPath } from '../json/patches';
import { readJsonPath } from '../json/read';
import type { Feeds, FeedSource } from '../lists/feeds';
import { ObjectBoard, type ObjectOpener } from '../lists/objectBoard';
import { integerIn, sectionOf } from '../lists/recordContent';
import { isBrokenOff, Loading } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import { Queue } from '../settings/storing';
import { pictureTimeout } from './projects';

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

/** A position in pixels of the picture; on a map, x is the longitude and y the latitude. */
export interface Place {
  x: number;
  y: number;
}

/** A tile that shows an object, or leads to another project. */
export interface ProjectTile {
  id: number;
  /** Its own name, otherwise that of its object or project; may be empty. */
  name: string;
  objectId: number | undefined;
  object: CloudObject | undefined;
  projectId: number | undefined;
  x: number;
  y: number;
}

/** One project: objects on a plan or a map. Its items are the objects of its tiles. */
export class ProjectBoard extends ObjectBoard {
  project: Project | undefined = undefined;
  tiles: readonly ProjectTile[] = [];
  readonly picture: Loading<Blob>;
  /** Runs the changes of the project's settings. Each sends all of them, so two at once would lose one. */
  readonly saves = new Queue();
  private download = new AbortController();
  /** The tiles for whose missing objects the stream was reopened. */
  private readonly requestedTiles = new Set<number>();
  /** The latest position of each tile that is being moved, until the cloud has accepted it. */
  private readonly movedPlaces = new Map<number, Place>();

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

  get hasPicture(): boolean {
    return this.project !== undefined && this.project.type !== onMap && this.project.background !== '';
  }

  /** Undefined until it has loaded. */
  get plan(): Blob | undefined {
    return this.hasPicture ? this.picture.value : undefined;
  }

  /** Never rejects. After a failure, the old plan is gone, also during the next attempt: it may be the wrong one. */
  async loadPicture(): Promise<void> {
    await this.picture.load();
    if (this.picture.state === 'failed') this.picture.refuse(this.picture.error);
  }

  /** Called when the page can't draw the plan. */
  refusePlan(): void {
    this.picture.refuse(new FormatFailure('The plan is no picture'));
  }

  /** Puts an object or another project on the plan; the stream brings the new tile. */
  async add(
    tile: { name: string; x: number; y: number } & ({ object_id: number } | { project_id: number }),
  ): Promise<void> {
    await this.newCabinet.v3Call(`projects/${this.id}/`, 'POST', tile);
  }

  /**
   * Moves a tile. Only one request is in flight at a time. Of the positions that are set meanwhile, only the last is
   * sent, even after the board is closed. After a refusal, the tile stays where the user has put it. If the request was
   * lost while the app was away or without a connection, the tile returns to its place in the cloud.
   */
  async move(tile: number, place: Place, showFailure: (failure: unknown) => void): Promise<void> {
    const isRunning = this.movedPlaces.has(tile);
    this.placeTile(tile, place);
    if (isRunning) return;
    let sentPlace: Place;
    let failure: unknown;
    do {
      sentPlace = this.movedPlaces.get(tile)!;
      failure = await this.newCabinet.v3Call(`projects/${this.id}/${tile}/`, 'PATCH', { ...sentPlace }).then(
        () => undefined,
        (reason: unknown) => reason,
      );
      if (failure) showFailure(failure);
    } while (this.movedPlaces.get(tile) !== sentPlace);
    this.placeTile(tile, sentPlace);
    this.movedPlaces.delete(tile);
    // The page reloaded the project as soon as the app or the connection was back, but this move was still in flight.
    if (isBrokenOff(failure)) void this.reload();
  }

  /** Removes tiles from the plan; they disappear once the stream reports it. */
  async remove(ids: number[]): Promise<void> {
    await this.newCabinet.v3Call(`projects/${this.id}/`, 'DELETE', { ids });
  }

  /** Changes the project itself: its name, type and settings, or what its map shows. */
  async change(changes: { name: string; type: number; settings: JsonMap } | { zoom: JsonMap }): Promise<void> {
    await this.newCabinet.v3Call(`projects/${this.id}/`, 'PATCH', { ...changes });
    const updates = Object.entries(changes).map(([jsonpath, value]) => ({ ...this.ownInstance, jsonpath, value }));
    this.apply('update', { updates });
  }

  override close(): void {
    super.close();
    this.picture.close();
    this.download.abort();
  }

  override apply(type: string, body: JsonMap): void {
    if (this.isClosed) return;
    const updates = Array.isArray(body.updates) ? body.updates : isJsonMap(body.updates) ? [body.updates] : [];
    const projects = body.projects ?? (isJsonMap(body.project) ? { [this.id]: body.project } : undefined);
    super.apply(type, {
      ...body,
      updates: updates.map((update) => this.correctUpdate(update)),
      ...(projects && { projects }),
      ...(type === 'add' && isJsonMap(body.tiles) && { tiles: this.newTiles(body.tiles) }),
    });
  }

  protected source(): FeedSource {
    return { path: `projects/${this.id}/` };
  }

  protected arrange(type: string, body: JsonMap): void {
    const projectBefore = this.project;
    this.readRecords();
    this.publish(
      this.tiles.flatMap(({ object }) => object ?? []),
      false,
    );
    const needsPicture =
      projectBefore?.type !== this.project?.type ||
      projectBefore?.background !== this.project?.background ||
      (type === 'create' && this.picture.state === 'failed') ||
      this.hasNewPicture(body);
    if (needsPicture && this.hasPicture) void this.loadPicture();
    if (type === 'add' && this.newCabinet.version === 'v3') this.requestObjects();
  }

  private readRecords() {
    const { content } = this;
    const projects = new Map(Array.from(content.records('projects'), ([id, json]) => [id, readProject(id, json)]));
    const objects = new Map(content.objects.map((object) => [object.id, object]));
    this.project = projects.get(this.id) ?? this.project;
    this.tiles = Array.from(content.records('tiles'), ([id, json]) => {
      const projectId = nestedProjectOf(json);
      const objectId = projectId === undefined ? integerIn(json, 'object_id') : undefined;
      const object = objects.get(objectId ?? -1);
      const project = projects.get(projectId ?? -1);
      const name = readJsonPath(['name'], json, 'text') || object?.name || project?.name || '';
      // The cloud may still be reporting earlier moves.
      const { x, y } = this.movedPlaces.get(id) ?? { x: numberIn(json, 'x'), y: numberIn(json, 'y') };
      return { id, name, objectId, object, projectId, x, y };
    });
  }

  /** A v3 stream may lack the objects of new tiles; a reopened one has them. */
  private requestObjects() {
    const incompleteTiles = this.tiles.filter(
      ({ id, objectId, object }) => !object && objectId !== undefined && !this.requestedTiles.has(id),
    );
    for (const { id } of incompleteTiles) this.requestedTiles.add(id);
    if (incompleteTiles.length) queueMicrotask(() => void this.reload());
  }

  /** The new picture may have the same file name. */
  private hasNewPicture({ updates }: JsonMap): boolean {
    return (readJsonPath([], updates, 'list') ?? []).some(
      (update) =>
        isJsonMap(update) &&
        sectionOf(update) === 'projects' &&
        readJsonPath(['instance', 'id'], update, 'integer') === this.id &&
        memberOf(update) === 'background',
    );
  }

  private get ownInstance() {
    return { instance: { root: 'projects', id: this.id } };
  }

  private placeTile(tile: number, { x, y }: Place) {
    const record = this.content.records('tiles').get(tile);
    this.movedPlaces.set(tile, { x, y });
    if (!record) return;
    Object.assign(record, { x, y });
    runInAction(() => this.arrange('update', {}));
  }

  /** Leaves out the tiles that are already on the plan, so that they stay as they are. */
  private newTiles(tiles: JsonMap): JsonMap {
    const knownTiles = this.content.records('tiles');
    const newTiles: JsonMap = {};
    for (const [key, tile] of entriesInOrder(tiles))
      if (!knownTiles.has(readJsonPath(['id'], tile, 'integer') ?? Number(key))) putMember(newTiles, key, tile);
    return newTiles;
  }

  /** The cloud names some records only by the beginning of the path, and reports a moved tile as a project. */
  private correctUpdate(update: Json): Json {
    const section = sectionOf(update);
    if (!isJsonMap(update) || (section !== 'projects' && section !== 'tiles')) return update;
    let { jsonpath = null } = update;
    let id = readJsonPath(['instance', 'id'], update, 'integer');
    if (id === undefined) {
      const [pathStart = update.key, ...path] = parsePatchPath(String(jsonpath ?? ''));
      id = Number(pathStart);
      if (!path.length) return section === 'tiles' ? this.replaceTile(update, id) : null;
      jsonpath = path.join('.');
    }
    const change = { ...update, jsonpath };
    const isOfTile = section === 'tiles' || this.isTileMember(id, memberOf(change));
    return { ...change, instance: { root: isOfTile ? 'tiles' : 'projects', id } };
  }

  /** Whether a change that the cloud reports for a project is of the tile with the same id. */
  private isTileMember(id: number, member: string): boolean {
    const isPosition = member === 'x' || member === 'y';
    return this.content.records('tiles').has(id) && (isPosition || !this.content.records('projects').has(id));
  }

  /** Also removes the members that the new tile lacks. */
  private replaceTile(update: JsonMap, id: number): JsonMap {
    const tile = this.content.records('tiles').get(id);
    if (tile && isJsonMap(update.value)) for (const key of Object.keys(tile)) removeMember(tile, key);
    return update;
  }

  private async fetchPicture(): Promise<Blob> {
    this.download.abort();
    this.download = new AbortController();
    const { signal } = this.download;
    const options = { signal, quiet: true, timeout: pictureTimeout };
    const { bytes } = await this.newCabinet.download(`projects/${this.id}/image`, undefined, options);
    // Browsers recognise other formats by the content.
    return new Blob([bytes], { type: /\.svg$/i.test(this.project?.background ?? '') ? 'image/svg+xml' : '' });
  }
}

const memberOf = ({ jsonpath, key = '' }: JsonMap) => parsePatchPath(String(jsonpath))[0] ?? String(key);

const numberIn = (json: JsonMap, key: string) => readJsonPath([key], json, 'number') ?? 0;

/** The project that a tile leads to. */
const nestedProjectOf = (tile: JsonMap) => {
  const id = integerIn(tile, 'project_id') ?? 0;
  return id >= 1 ? id : undefined;
};

const readProject = (id: number, json: JsonMap): Project => ({
  id,
  name: readJsonPath(['name'], json, 'text') ?? '',
  type: integerIn(json, 'type') ?? 1,
  background: readJsonPath(['background'], json, 'text') ?? '',
  json,
});
