import { compareStructural, makeAutoObservable, observableRef, runInAction, untracked } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import { FormatFailure, StateFailure } from '../api/errors';
import type { TilePreset } from '../catalog/widgets';
import type { JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import type { CloudObject } from '../objects/cloudObject';
import type { UserSettings } from '../settings/userSettings';
import {
  findFreeCell,
  type GridLayout,
  listLayoutValue,
  type Placement,
  readBoardLayout,
  readListLayout,
  readTile,
  readWorkspace,
  type TileRecord,
  tileSpan,
  type Workspace,
} from './layout';
import { tilePreset } from './presets';

/** The board as the cloud tells it. */
export interface Board {
  readonly workspaces: ReadonlyMap<number, JsonMap>;
  readonly tiles: ReadonlyMap<number, JsonMap>;
  readonly objects: ReadonlyMap<number, CloudObject>;
  readonly selectedWorkspace: number | undefined;
  selectWorkspace(id: number): void;
  /** Takes an event as from the cloud's stream. */
  apply(type: string, body: JsonMap): void;
}

const largestColumnCount = 8;
const listPath = 'appearance.frontend.mobile.dashboard.compact';
const oldListPath = 'appearance.mobile.dashboard.compact';

/** The user's dashboard: view, columns, edit mode, the layout not yet saved, and every change of workspaces and tiles. */
export class Dashboard {
  isList = true;
  isSaving = false;
  isCreating = false;
  /** Of the board; the list always has two. */
  columns = 2;
  /** While the user arranges tiles, others neither come nor move. */
  private edited: { workspace: number; tiles: readonly TileRecord[] } | undefined = undefined;
  private pending: GridLayout | undefined = undefined;
  /** Cells given to tiles that the cloud is only just adding. */
  private readonly promised = new Set<{ workspace: number; place: Placement }>();

  constructor(
    readonly board: Board,
    private readonly cabinet: Pick<NewCabinetClient, 'v3Call'>,
    private readonly settings: Pick<UserSettings, 'get' | 'set' | 'state' | 'isBusy'>,
  ) {
    makeAutoObservable<Dashboard, 'edited' | 'pending' | 'promised' | 'cabinet' | 'settings'>(this, {
      board: false,
      cabinet: false,
      settings: false,
      promised: false,
      edited: observableRef,
      pending: observableRef,
    });
  }

  /** In the user's order. */
  get workspaces(): readonly Workspace[] {
    return Array.from(this.board.workspaces.values(), readWorkspace).sort((one, other) => one.order - other.order);
  }

  /** The one on show. */
  get workspace(): Workspace | undefined {
    return this.workspaces.find(({ id }) => id === this.board.selectedWorkspace);
  }

  /** Those of the workspace on show, row by row. */
  get tiles(): readonly TileRecord[] {
    const { board, edited, isEditing } = this;
    return isEditing ? edited!.tiles.filter(({ id }) => board.tiles.has(id)) : this.tilesOf(this.workspace?.id);
  }

  /** Where they are, with what the user has moved and not yet saved. Tiles without an object take no place on the board. */
  get layout(): GridLayout {
    const { tiles, pending } = this;
    const layout = this.isList
      ? readListLayout(
          tiles,
          this.settings.get(this.listKey) ?? this.settings.get(`${oldListPath}.${this.workspace?.id}`),
        )
      : readBoardLayout(tiles.filter((tile) => this.objectOf(tile)));
    return pending ? new Map(Array.from(layout, ([id, place]) => [id, pending.get(id) ?? place])) : layout;
  }

  /** The object that a tile shows; undefined until the cloud has sent it. */
  objectOf({ objectId }: TileRecord): CloudObject | undefined {
    return objectId === undefined ? undefined : this.board.objects.get(objectId);
  }

  /** The preset to draw, which needn't be the stored one; undefined when the catalog has none for the tile. */
  presetOf(tile: TileRecord): TilePreset | undefined {
    const object = this.objectOf(tile);
    // A view that lays tiles out mustn't follow what each object reports; the type never changes.
    return (
      object &&
      tilePreset(
        untracked(() => object.type),
        tile.preset,
        tile.size,
      )
    );
  }

  selectWorkspace(id: number): void {
    if (id === this.workspace?.id) return;
    this.stopEditing();
    this.board.selectWorkspace(id);
  }

  showAsList(isList: boolean): void {
    if (isList === this.isList) return;
    this.stopEditing();
    this.isList = isList;
  }

  setColumns(count: number): void {
    this.columns = Math.min(Math.max(Math.round(count), 1), largestColumnCount);
  }

  /** Ends by itself when the workspace goes. */
  get isEditing(): boolean {
    return this.edited !== undefined && this.edited.workspace === this.workspace?.id;
  }

  /** Whether tiles can be moved at this moment. */
  get canPlace(): boolean {
    const { settings } = this;
    const isReady = !this.isList || (settings.state === 'loaded' && !settings.isBusy(this.listKey));
    return this.isEditing && !this.isSaving && isReady;
  }

  edit(): void {
    const { workspace, tiles } = this;
    if (workspace && !this.isEditing) this.edited = { workspace: workspace.id, tiles };
  }

  /** Keeps a layout until it is saved. */
  place(layout: GridLayout): void {
    if (this.canPlace && !compareStructural(layout, this.layout)) this.pending = layout;
  }

  /** Ends edit mode. Fails with all as it was when the layout can't be saved. */
  async save(): Promise<void> {
    const { edited, pending } = this;
    if (!this.isEditing || this.isSaving) return;
    this.isSaving = true;
    try {
      if (pending) await (this.isList ? this.saveList(pending) : this.saveBoard(edited!.workspace, pending));
      if (this.edited === edited) this.stopEditing();
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  }

  /** What wasn't saved is lost. */
  stopEditing(): void {
    this.edited = undefined;
    this.pending = undefined;
  }

  /** Shows the new workspace. */
  async createWorkspace(name: string): Promise<void> {
    if (this.isCreating) return;
    this.isCreating = true;
    try {
      const order = Math.max(0, ...this.workspaces.map((workspace) => workspace.order)) + 1;
      const answer = await this.cabinet.v3Call('widgets/workspaces', 'POST', { name, order });
      const id = readJsonPath(['id'], answer, 'integer') ?? 0;
      if (id <= 0) throw new FormatFailure('Workspace id missing in creation response');
      this.tell('add', { workspaces: { [id]: { id, name, order } } });
      this.selectWorkspace(id);
    } finally {
      runInAction(() => (this.isCreating = false));
    }
  }

  async renameWorkspace(id: number, name: string): Promise<void> {
    const trimmed = name.trim();
    if (!trimmed) throw new RangeError('A workspace needs a name');
    const workspace = this.workspaces.find((known) => known.id === id);
    if (!workspace || workspace.name === trimmed) return;
    await this.cabinet.v3Call(`widgets/workspaces/${id}/`, 'PATCH', { name: trimmed });
    this.tellChange('workspaces', id, { name: trimmed });
  }

  async deleteWorkspace(id: number): Promise<void> {
    if (!this.board.workspaces.has(id)) return;
    await this.cabinet.v3Call('widgets/workspaces', 'DELETE', { ids: [id] });
    this.tell('remove', { workspaces: [id], widgets: this.tilesOf(id).map((tile) => tile.id) });
  }

  /** Puts a new tile where there is room for it. */
  async addTile(object: CloudObject, preset: TilePreset): Promise<void> {
    const workspace = this.workspace?.id;
    if (workspace === undefined) throw new StateFailure('There is no workspace');
    const span = tileSpan(preset.size);
    const place = { ...findFreeCell(this.takenIn(workspace), span), ...span };
    const promise = { workspace, place };
    this.promised.add(promise);
    try {
      const { column, row } = place;
      const tile = await this.cabinet.v3Call('widgets/one', 'POST', {
        workspace_id: workspace,
        column,
        row,
        size: preset.size,
        object_id: object.id,
        settings: { preset: preset.id },
      });
      const { id } = readTile(tile);
      if (id > 0) this.tell('add', { widgets: { [id]: tile } });
    } finally {
      this.promised.delete(promise);
    }
  }

  /** It goes at once, and comes back if the cloud refuses. */
  async removeTile(id: number): Promise<void> {
    const tile = this.board.tiles.get(id);
    if (!tile) return;
    this.tell('remove', { widgets: [id] });
    try {
      await this.cabinet.v3Call('widgets', 'DELETE', { ids: [id] });
    } catch (failure) {
      this.tell('add', { widgets: { [id]: tile } });
      throw failure;
    }
  }

  private get listKey(): string {
    return `${listPath}.${this.workspace?.id}`;
  }

  private tilesOf(workspace: number | undefined): TileRecord[] {
    return Array.from(this.board.tiles.values(), readTile)
      .filter((tile) => tile.workspaceId !== undefined && tile.workspaceId === workspace)
      .sort((one, other) => (one.row ?? 0) - (other.row ?? 0) || (one.column ?? 0) - (other.column ?? 0));
  }

  private takenIn(workspace: number): Placement[] {
    const placed = this.tilesOf(workspace).flatMap(({ column, row, size = 1 }) =>
      column === undefined || row === undefined ? [] : { column, row, ...tileSpan(size) },
    );
    const promised = [...this.promised].filter((promise) => promise.workspace === workspace);
    return [...placed, ...promised.map(({ place }) => place)];
  }

  private async saveList(layout: GridLayout): Promise<void> {
    if (this.settings.state !== 'loaded') throw new StateFailure('Mobile layout settings are not loaded');
    await this.settings.set(this.listKey, listLayoutValue(layout));
  }

  private async saveBoard(workspace: number, layout: GridLayout): Promise<void> {
    const moved = this.tilesOf(workspace).flatMap((before) => {
      const place = layout.get(before.id);
      const isMoved = place && (place.column !== before.column || place.row !== before.row);
      return isMoved && before.id > 0 ? [{ before, id: before.id, column: place.column, row: place.row }] : [];
    });
    if (!moved.length) return;
    const items = moved.map(({ id, column, row }) => ({ id, column, row }));
    await this.cabinet.v3Call('widgets/positions', 'PATCH', { workspace_id: workspace, items });
    const now = new Map(this.tilesOf(workspace).map((tile) => [tile.id, tile]));
    // A tile that somebody else has moved in the meantime stays there.
    for (const { before, id, column, row } of moved)
      if (compareStructural(now.get(id), before)) this.tellChange('widgets', id, { column, row });
  }

  /** Shows what the cloud has accepted, before its stream tells. */
  private tell(type: string, body: JsonMap): void {
    runInAction(() => this.board.apply(type, body));
  }

  private tellChange(root: 'widgets' | 'workspaces', id: number, members: JsonMap): void {
    const updates = Object.entries(members).map(([key, value]) => ({
      instance: { root, id },
      jsonpath: `$.${key}`,
      operation: 'update',
      value,
    }));
    this.tell('update', { updates });
  }
}
