import { action, compareStructural, makeObservable, observable, observableRef, reaction } from 'mobx';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { boilerBlock } from '../model/typeCode';
import { CloudObject } from '../objects/cloudObject';
import { decodeCharacters } from '../texts/characters';
import type { Feeds, FeedSource } from './feeds';
import { ObjectBoard, type ObjectOpener } from './objectBoard';
import { integerIn } from './recordContent';

export interface Workspace {
  id: number;
  name: string;
  order: number;
}

export interface Tile {
  id: number;
  workspaceId: number | undefined;
  objectId: number | undefined;
  /** Undefined until the cloud has sent the object. */
  object: CloudObject | undefined;
  /** A code for its columns and rows. */
  size: number;
  /** Without a row or a column, the tile is placed where there is room. */
  row: number | undefined;
  column: number | undefined;
  preset: number;
}

const boilerModule = 0x1028000;
/** These presets of a boiler block show its modules too. */
const largePresets = [2, 3];

/** The user's workspaces with their tiles. Its items are the objects of all tiles. */
export class DashboardBoard extends ObjectBoard {
  workspaces: readonly Workspace[] = [];
  /** All tiles, by workspace, row and column. */
  tiles: readonly Tile[] = [];
  selectedWorkspace: number | undefined = undefined;
  /** The workspace that the cloud shows first. */
  firstWorkspace: number | undefined = undefined;
  private objects: ReadonlyMap<number, CloudObject> = new Map();
  /** The modules of boiler blocks that the board's events don't include; each has a stream of its own. */
  private readonly modules = new Map<number, CloudObject>();
  private readonly stopFollowing: () => void;

  constructor(feeds: Feeds, store: ObjectOpener) {
    super(feeds, store, ['workspaces', 'widgets']);
    makeObservable(this, {
      workspaces: observableRef,
      tiles: observableRef,
      selectedWorkspace: observable,
      firstWorkspace: observable,
      selectWorkspace: action,
      recall: action,
    });
    this.stopFollowing = reaction(
      () => this.missingModules(),
      (ids) => this.openModules(ids),
      { equals: compareStructural },
    );
  }

  selectWorkspace(id: number): void {
    if (this.workspaces.some((workspace) => workspace.id === id)) this.selectedWorkspace = id;
  }

  /** Shows a saved outline until the cloud has sent the board. It isn't live, and doesn't count as loaded. */
  recall(outline: JsonMap): void {
    this.content.apply('create', outline);
    this.arrange('create', outline);
    this.isLoaded = false;
  }

  override close(): void {
    this.stopFollowing();
    this.openModules([]);
    super.close();
  }

  protected source(): FeedSource {
    return { path: 'widgets' };
  }

  protected arrange(type: string, body: JsonMap): void {
    this.workspaces = [...this.content.records('workspaces').values()]
      .map(readWorkspace)
      .toSorted((one, other) => one.order - other.order);
    this.objects = new Map(this.content.objects.map((object) => [object.id, object]));
    this.tiles = this.readTiles();
    this.updateSelection(type, body);
    if (this.modules.size) this.relateModules();
    this.publish(
      this.tiles.map(({ object }) => object).filter((object) => object !== undefined),
      false,
    );
  }

  private readTiles(): Tile[] {
    const workspaceOrders = new Map(this.workspaces.map(({ id, order }) => [id, order]));
    const orderOf = ({ workspaceId = -1 }: Tile) => workspaceOrders.get(workspaceId) ?? 0;
    return [...this.content.records('widgets').values()]
      .map((record) => readTile(record, this.objects))
      .toSorted(
        (one, other) =>
          orderOf(one) - orderOf(other) || (one.row ?? 0) - (other.row ?? 0) || (one.column ?? 0) - (other.column ?? 0),
      );
  }

  /** Takes over the cloud's selection with the first board. If the selected workspace is gone, selects another one. */
  private updateSelection(type: string, body: JsonMap) {
    const exists = (id = -1) => this.workspaces.some((workspace) => workspace.id === id);
    const isFirstBoard = type === 'create' && !this.isLoaded;
    if (isFirstBoard || (type === 'create' && !exists(this.selectedWorkspace)))
      this.selectedWorkspace = readJsonPath(['selected_workspace'], body, 'integer');
    if (!exists(this.selectedWorkspace)) this.selectedWorkspace = this.workspaces[0]?.id;
    if (isFirstBoard || !exists(this.firstWorkspace)) this.firstWorkspace = this.selectedWorkspace;
  }

  private missingModules(): number[] {
    const blocks = this.tiles.filter(
      ({ workspaceId, preset, object }) =>
        workspaceId === this.selectedWorkspace && largePresets.includes(preset) && object?.type === boilerBlock,
    );
    const ids = blocks.flatMap(({ object }) => {
      const children = object!.storedValueAt('dashboard.children');
      const childIds = Array.isArray(children) ? children.map((child) => (isJsonMap(child) ? child.id! : child)) : [];
      return readJsonPath([], childIds, 'integers') ?? [];
    });
    return [...new Set(ids)].filter((id) => !this.objects.has(id));
  }

  private openModules(ids: readonly number[]) {
    for (const [id, module] of this.modules) {
      if (ids.includes(id)) continue;
      this.store.closeObject(module);
      this.modules.delete(id);
    }
    for (const id of ids) {
      if (this.modules.has(id)) continue;
      const module = new CloudObject({ id, type: boilerModule, name: '' });
      this.store.openObject(module, { settings: false });
      this.modules.set(id, module);
    }
    this.relateModules();
  }

  private relateModules() {
    const { objects } = this.content;
    const all = [...objects, ...this.modules.values()];
    for (const object of objects) {
      object.relatedObjects = all;
      object.reportChange();
    }
  }
}

const readWorkspace = (record: JsonMap): Workspace => ({
  id: integerIn(record, 'id') ?? -1,
  name: decodeCharacters(readJsonPath(['name'], record, 'text') ?? ''),
  order: integerIn(record, 'order') ?? 0,
});

function readTile(record: JsonMap, objects: ReadonlyMap<number, CloudObject>): Tile {
  const objectId = integerIn(record, 'object_id');
  return {
    id: integerIn(record, 'id') ?? -1,
    workspaceId: integerIn(record, 'workspace_id'),
    objectId,
    object: objects.get(objectId ?? -1),
    size: integerIn(record, 'size') ?? 1,
    row: integerIn(record, 'row'),
    column: integerIn(record, 'column'),
    preset: readJsonPath(['settings', 'preset'], record, 'integer') ?? 1,
  };
}
