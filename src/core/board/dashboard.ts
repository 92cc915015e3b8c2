import { makeAutoObservable, observableRef, runInAction, untracked, when } from 'mobx';
import { FormatFailure, rethrowAsDoubt, StateFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { TilePreset } from '../catalog/widgets';
import type { Json, JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import type { DashboardBoard } from '../lists/dashboardBoard';
import { onceActive } from '../loading';
import type { CloudObject } from '../objects/cloudObject';
import type { UserSettings } from '../settings/userSettings';
import {
  closeGaps,
  findFreeCell,
  type GridLayout,
  inReadingOrder,
  isSameLayout,
  listLayoutValue,
  makeRoom,
  movedCells,
  type Placement,
  readBoardLayout,
  readListLayout,
  type TileRecord,
  tileSpan,
  type Workspace,
} from './layout';
import { outlineOf } from './outline';
import { tilePreset } from './presets';
import { TurnedTile } from './turnedTile';

/** The most columns that the board can have. */
export const largestColumnCount = 8;
const listPath = 'appearance.frontend.mobile.dashboard.compact';
const oldListPath = 'appearance.mobile.dashboard.compact';

/** The tiles that the user arranges. New ones don't appear meanwhile, and on the board none moves by itself. */
interface LayoutDraft {
  workspaceId: number;
  isList: boolean;
  /** The tiles when edit mode began. */
  tiles: readonly TileRecord[];
  /** The layout after the user's last move; empty before the first. */
  layout: GridLayout;
  /** The tiles that the user has removed, even if the cloud refuses. */
  removedIds: Set<number>;
}

/** The user's dashboard: view, columns, edit mode, the unsaved layout, and every change of workspaces and tiles. */
export class Dashboard {
  readonly turnedTile = new TurnedTile();
  isList = true;
  isSaving = false;
  isCreating = false;
  /** The board's columns; the list always has two. */
  columns = 2;
  /** The tile that stands out, because the user has just added it. */
  highlightedTile: number | undefined = undefined;
  /** Whether tiles are arriving from the old cabinet and the user hasn't seen them all yet. Survives a restart. */
  awaitsTiles = false;
  private draft: LayoutDraft | undefined = undefined;
  /** The places reserved for tiles that the cloud is still adding. */
  private readonly reservedPlaces = new Set<Placement & { workspace: number }>();
  /** The tiles whose removal is in flight. */
  private readonly pendingRemovals = new Set<number>();
  /** The list's last known layout, until the board and the account's settings have loaded. */
  private lastListLayout: Json | undefined = undefined;

  constructor(
    readonly board: DashboardBoard,
    private readonly cabinet: Pick<NewCabinetClient, 'v3Call' | 'version'>,
    private readonly settings: Pick<UserSettings, 'get' | 'set' | 'state' | 'error' | 'isEmpty' | 'load'>,
  ) {
    makeAutoObservable<Dashboard, 'draft' | 'reservedPlaces' | 'cabinet' | 'settings'>(this, {
      board: false,
      turnedTile: false,
      cabinet: false,
      settings: false,
      reservedPlaces: false,
      draft: observableRef,
    });
  }

  /** The workspace on screen. */
  get workspace(): Workspace | undefined {
    return this.board.workspaces.find(({ id }) => id === this.board.selectedWorkspace);
  }

  /** The tiles on screen, row by row. Their order stays while the user arranges them. */
  get tiles(): readonly TileRecord[] {
    if (this.shownDraft) return this.remainingTiles(this.shownDraft);
    const tiles = this.tilesOf(this.workspace?.id);
    if (!this.isList) return tiles;
    const layout = this.storedLayout(tiles, true);
    return tiles.toSorted((one, other) => inReadingOrder(layout.get(one.id)!, layout.get(other.id)!));
  }

  /** Whether no tile can be seen. Deleted or no longer shared objects are missing. */
  get isEmpty(): boolean {
    return !this.tiles.some(({ object }) => object);
  }

  /** The places of the tiles, with unsaved changes. */
  get layout(): GridLayout {
    const { shownDraft } = this;
    return shownDraft ? this.draftLayout(shownDraft) : this.storedLayout(this.tiles, this.isList);
  }

  /** The outline that `recall` shows at the next start: the view, names and places, but no values. */
  get outline(): JsonMap | undefined {
    const { workspaces, firstWorkspace, isLoaded } = this.board;
    if (!isLoaded) return undefined;
    return {
      selected_workspace: firstWorkspace ?? null,
      ...outlineOf(workspaces, this.tilesOf(firstWorkspace)),
      is_list: this.isList,
      list: this.listLayoutOf(firstWorkspace) ?? null,
      awaits_tiles: this.awaitsTiles,
    };
  }

  /** Takes over the view of the last run, and shows its outline until the board has loaded. */
  recall(outline: JsonMap): void {
    this.isList = outline.is_list !== false;
    this.lastListLayout = outline.list;
    this.awaitsTiles = outline.awaits_tiles === true;
    this.board.recall(outline);
  }

  /** The preset to draw, which can differ from the stored one; undefined if the catalog has none for the tile. */
  presetOf({ object, preset, size }: TileRecord): TilePreset | undefined {
    // Untracked: a view that lays out tiles must not observe every object. The type never changes.
    return (
      object &&
      tilePreset(
        untracked(() => object.type),
        preset,
        size,
      )
    );
  }

  selectWorkspace(id: number): void {
    if (id === this.workspace?.id) return;
    this.stopEditing();
    this.highlightedTile = undefined;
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

  /** False again if the workspace is deleted. */
  get isEditing(): boolean {
    return this.shownDraft !== undefined;
  }

  /** Whether tiles can be moved at this moment. The list's layout may still be loading with the account's settings. */
  get canPlace(): boolean {
    return this.isEditing && !this.isSaving && !(this.isList && this.settings.state === 'loading');
  }

  startEditing(): void {
    const { workspace, isList, tiles, settings, cabinet } = this;
    if (!workspace || !this.board.isLoaded || this.isEditing) return;
    this.draft = { workspaceId: workspace.id, isList, tiles, layout: new Map(), removedIds: new Set() };
    this.turnedTile.turnBack();
    // Saving replaces the list's whole layout in the settings. A v3 server doesn't push another phone's changes to it.
    if (isList && (cabinet.version === 'v3' || settings.state === 'failed')) void settings.load();
  }

  /** Keeps a layout until it is saved. */
  setLayout(layout: GridLayout): void {
    const { shownDraft } = this;
    if (shownDraft && this.canPlace && !isSameLayout(layout, this.layout)) this.draft = { ...shownDraft, layout };
  }

  /** Ends edit mode once the layout is saved. If that fails, it rejects, and edit mode goes on. */
  async save(): Promise<void> {
    const draft = this.shownDraft;
    if (!draft || this.isSaving) return;
    this.isSaving = true;
    try {
      // The cloud may still refuse a removal.
      await when(() => !this.pendingRemovals.size);
      if (this.isChanged(draft)) await onceActive(() => (draft.isList ? this.saveList(draft) : this.saveBoard(draft)));
      if (this.draft === draft) this.stopEditing();
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  }

  /** Discards unsaved moves. */
  stopEditing(): void {
    this.draft = undefined;
  }

  /** Creates a workspace and shows it. */
  async createWorkspace(name: string): Promise<void> {
    if (this.isCreating) return;
    this.isCreating = true;
    try {
      const order = Math.max(0, ...this.board.workspaces.map((workspace) => workspace.order)) + 1;
      const response = await this.cabinet.v3Call('widgets/workspaces', 'POST', { name, order }).catch(rethrowAsDoubt);
      const id = readJsonPath(['id'], response, 'integer') ?? 0;
      if (id <= 0) throw new FormatFailure('Workspace id missing in creation response');
      this.applyChange('add', { workspaces: { [id]: { id, name, order } } });
      this.selectWorkspace(id);
    } finally {
      runInAction(() => (this.isCreating = false));
    }
  }

  async renameWorkspace(id: number, name: string): Promise<void> {
    const trimmed = name.trim();
    if (!trimmed) throw new RangeError('A workspace needs a name');
    const workspace = this.board.workspaces.find((known) => known.id === id);
    if (!workspace || workspace.name === trimmed) return;
    await this.cabinet.v3Call(`widgets/workspaces/${id}/`, 'PATCH', { name: trimmed });
    // Another phone may have deleted the workspace meanwhile.
    this.applyChange('update', {
      updates: [{ instance: { root: 'workspaces', id }, jsonpath: 'name', value: trimmed }],
    });
  }

  async deleteWorkspace(id: number): Promise<void> {
    if (!this.board.workspaces.some((workspace) => workspace.id === id)) return;
    await this.cabinet.v3Call('widgets/workspaces', 'DELETE', { ids: [id] });
    this.applyChange('remove', { workspaces: [id], widgets: this.tilesOf(id).map((tile) => tile.id) });
  }

  /** Adds a tile in the first place with room for it. */
  async addTile(object: CloudObject, preset: TilePreset): Promise<void> {
    const workspace = this.workspace?.id;
    if (workspace === undefined) throw new StateFailure('There is no workspace');
    const span = tileSpan(preset.size);
    const place = { workspace, ...findFreeCell(this.takenPlacesIn(workspace), span), ...span };
    this.reservedPlaces.add(place);
    // Edit mode shows no new tiles, so an empty workspace would still look empty.
    if (this.isEmpty) this.stopEditing();
    try {
      const { column, row } = place;
      const params = { workspace_id: workspace, column, row, size: preset.size, object_id: object.id };
      const tile = await this.cabinet
        .v3Call('widgets/one', 'POST', { ...params, settings: { preset: preset.id } })
        .catch(rethrowAsDoubt);
      const id = readJsonPath(['id'], tile, 'integer');
      if (id === undefined) return;
      this.applyChange('add', { widgets: { [id]: tile } });
      this.highlightTile(id);
    } finally {
      this.reservedPlaces.delete(place);
    }
  }

  /** Makes a tile stand out, or none. */
  highlightTile(tile?: number): void {
    this.highlightedTile = tile;
  }

  /** Removes a tile at once. It comes back if the request fails, unless the cloud has reported it as removed. */
  async removeTile(id: number): Promise<void> {
    if (!this.board.tiles.some((known) => known.id === id)) return;
    this.shownDraft?.removedIds.add(id);
    this.pendingRemovals.add(id);
    try {
      await this.cabinet.v3Call('widgets', 'DELETE', { ids: [id] });
      this.applyChange('remove', { widgets: [id] });
    } finally {
      runInAction(() => this.pendingRemovals.delete(id));
    }
  }

  /** The layout that the user edits, if its workspace is on screen. */
  private get shownDraft(): LayoutDraft | undefined {
    return this.draft?.workspaceId === this.workspace?.id ? this.draft : undefined;
  }

  private remainingTiles({ workspaceId, tiles }: LayoutDraft): readonly TileRecord[] {
    const all = this.tilesOf(workspaceId);
    return tiles.filter(({ id }) => all.some((tile) => tile.id === id));
  }

  /** Whether the user has moved or removed tiles. Saving without that would undo the moves of another phone. */
  private isChanged(draft: LayoutDraft): boolean {
    const remaining = new Set(this.remainingTiles(draft).map(({ id }) => id));
    return draft.layout.size > 0 || [...draft.removedIds].some((id) => !remaining.has(id));
  }

  /** The user's layout. The rows of removed tiles close, and open again if the cloud refuses the removal. */
  private draftLayout(draft: LayoutDraft): GridLayout {
    const layoutBefore = this.storedLayout(this.remainingTiles(draft), draft.isList);
    if (!this.isChanged(draft)) return layoutBefore;
    const moved = [...draft.layout].filter(([id]) => layoutBefore.has(id));
    // The place of a tile that comes back may be taken by now.
    return closeGaps(makeRoom(new Map(moved), layoutBefore));
  }

  /** The layout without the user's unsaved changes. Tiles without an object take no place on the board. */
  private storedLayout(tiles: readonly TileRecord[], isList: boolean): GridLayout {
    if (isList) return readListLayout(tiles, this.listLayoutOf(tiles[0]?.workspaceId));
    return readBoardLayout(tiles.filter(({ object }) => object));
  }

  /** The list's layout in the account's settings, or the last known one until these and the board have loaded. */
  private listLayoutOf(workspace: number | undefined): Json | undefined {
    if (!this.board.isLoaded || this.settings.isEmpty) return this.lastListLayout;
    return this.settings.get(`${listPath}.${workspace}`) ?? this.settings.get(`${oldListPath}.${workspace}`);
  }

  private tilesOf(workspace: number | undefined): readonly TileRecord[] {
    if (workspace === undefined) return [];
    return this.board.tiles.filter(({ id, workspaceId }) => workspaceId === workspace && !this.pendingRemovals.has(id));
  }

  private takenPlacesIn(workspace: number): Placement[] {
    const tilePlaces = this.tilesOf(workspace).flatMap(({ column, row, size }) =>
      column === undefined || row === undefined ? [] : { column, row, ...tileSpan(size) },
    );
    const reservedPlaces = [...this.reservedPlaces].filter((place) => place.workspace === workspace);
    return [...tilePlaces, ...reservedPlaces];
  }

  /**
   * The layout to save; undefined if all remaining tiles are where they were. Saving it would undo the moves of another
   * phone, or give a layout of its own to a list that follows the board.
   */
  private layoutToSave(draft: LayoutDraft): GridLayout | undefined {
    const layout = this.draftLayout(draft);
    const layoutBefore = this.storedLayout(this.remainingTiles(draft), draft.isList);
    return isSameLayout(layout, layoutBefore) ? undefined : layout;
  }

  private async saveList(draft: LayoutDraft): Promise<void> {
    const { settings } = this;
    await when(() => settings.state !== 'loading');
    if (!this.layoutToSave(draft)) return;
    if (settings.error) await settings.load();
    if (settings.error) throw settings.error;
    // Computed again, since the settings may have loaded with changes of another phone.
    const layout = this.layoutToSave(draft);
    if (layout) await settings.set(`${listPath}.${draft.workspaceId}`, listLayoutValue(layout));
  }

  private async saveBoard(draft: LayoutDraft): Promise<void> {
    const { workspaceId } = draft;
    const layout = this.layoutToSave(draft);
    if (!layout) return;
    const tilesBefore = this.tilesOf(workspaceId);
    // The cloud refuses overlapping tiles, even if one isn't shown here or has only just arrived.
    const places = makeRoom(layout, readBoardLayout(tilesBefore));
    const items = movedCells(tilesBefore, places);
    if (!items.length) return;
    await this.cabinet.v3Call('widgets/positions', 'PATCH', { workspace_id: workspaceId, items });
    // A tile that another phone has moved meanwhile stays there.
    const isUntouched = ({ id }: { id: number }) => {
      const before = tilesBefore.find((tile) => tile.id === id);
      const now = this.board.tiles.find((tile) => tile.id === id);
      return before && now && before.column === now.column && before.row === now.row;
    };
    this.applyChange('add', { widgets: Object.fromEntries(items.filter(isUntouched).map((item) => [item.id, item])) });
  }

  /** Applies an accepted change before the stream reports it. */
  private applyChange(type: 'add' | 'update' | 'remove', body: JsonMap): void {
    runInAction(() => this.board.apply(type, body));
  }
}
