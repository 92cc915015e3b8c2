import {
  compareStructural,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
  when,
} from 'mobx';
import { isNotFound } from '../../core/api/errors';
import { controllerLabel } from '../../core/catalog/binding/deviceNames';
import { connectionLabel, controllerNames } from '../../core/catalog/binding/facts';
import type { ObjectStatus } from '../../core/catalog/binding/status';
import type { Charts } from '../../core/charts/charts';
import { periodChart, type ChartPeriod, type PeriodHistory } from '../../core/charts/periodHistory';
import type { Json } from '../../core/json/json';
import type { Lists } from '../../core/lists/lists';
import { Loading } from '../../core/loading';
import { logLine } from '../../core/log/logLine';
import { typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import type { CombinedBoard } from '../../core/settings/combinedBoard';
import type { UserSettings } from '../../core/settings/userSettings';
import { Turns } from '../../core/turns';
import { type BoardObject, chartLines, type ChosenLine, colourAt, dependsOnSettings, linesOf } from './boardLines';
import { removeObject, setLines, toggleObject } from './editBoard';
import {
  emptyBoard,
  type GraphBoard,
  isSameBoard,
  largestBoardCount,
  mergeBoards,
  parseBoard,
  parseBoards,
  parseOldBoard,
  withSaved,
} from './savedBoard';

const boardsPath = 'appearance.frontend.mobile.graphs.boards';
const settingsTimeout = 30_000;

interface BoardServices {
  userSettings: Pick<UserSettings, 'load' | 'state' | 'error' | 'get' | 'edit' | 'isBusy'>;
  objects: Pick<ObjectStore, 'fetchObject' | 'openObject' | 'closeObject'>;
  charts: Charts;
  lists: Pick<Lists, 'systemStates'>;
  combinedBoard: Pick<CombinedBoard, 'read' | 'remove'>;
  /** The phone's own user, who can import the board of an old version. */
  owner: string | undefined;
}

const newId = () => (Date.now() * 1000).toString(36);

/** The account's boards and the selected one. Each change is saved at once, and blocks others until then. */
export class GraphBoards {
  readonly loading = new Loading(() => this.loadBoards());
  boards: readonly GraphBoard[] = [];
  selectedId = '';
  /** Replaced whenever its lines change. */
  chart: PeriodHistory | undefined = undefined;
  /** The board that an old version kept on the phone, until the user imports it. */
  oldBoard: GraphBoard | undefined = undefined;
  isSaving = false;
  hasSaveFailed = false;
  /** Whether the objects of the selected board are being loaded. */
  isLoadingObjects = false;
  readonly loadedObjects = observable.map<number, CloudObject>({}, { deep: false });
  private readonly deletedIds = observable.set<number>();
  /** The account's boards when last read or saved here: the base of the next merge. */
  private storedBoards: Json | undefined;
  /** The imported board's id, until it is saved. */
  private importedId: string | undefined;
  private readonly turns = new Turns();
  private stopNaming = () => {};

  constructor(private readonly services: BoardServices) {
    makeObservable(this, {
      boards: observableRef,
      selectedId: observable,
      chart: observableRef,
      oldBoard: observableRef,
      isSaving: observable,
      hasSaveFailed: observable,
      isLoadingObjects: observable,
      selectedBoard: computed,
      lines: computed,
      placesOfNamesakes: computed({ equals: compareStructural }),
    });
  }

  open(): void {
    // The controllers' names can arrive after the objects.
    this.stopNaming = reaction(
      () => this.placesOfNamesakes,
      () => this.chart && this.updateChart(),
    );
    void this.loading.load();
  }

  close(): void {
    this.stopNaming();
    this.loading.close();
    this.turns.stop();
  }

  get selectedBoard(): GraphBoard {
    return this.boards.find(({ id }) => id === this.selectedId) ?? emptyBoard('');
  }

  get isFull(): boolean {
    return this.boards.length >= largestBoardCount;
  }

  /** Whether other phones have left no room for the last board, which is lost with the page. */
  get isOverfull(): boolean {
    return this.boards.length > largestBoardCount;
  }

  get isBusy(): boolean {
    return this.isSaving || this.isLoadingObjects;
  }

  /** The lines of the chart, in the order of its colours. */
  get lines(): readonly ChosenLine[] {
    return this.linesOn(this.selectedBoard);
  }

  /** The colour of a line, also for `lines` that aren't on the chart yet. */
  colourOf(object: BoardObject, line: number, lines = this.selectedBoard.shownLines.get(object.id) ?? []): string {
    const { objects, shownLines } = this.selectedBoard;
    const board = { objects: [...objects, object], shownLines: new Map([...shownLines, [object.id, lines]]) };
    const at = this.linesOn(board).findIndex((own) => own.object.id === object.id && own.line === line);
    return colourAt(Math.max(at, 0));
  }

  /** The latest state on an object's lane of the chart. */
  stateOf(objectId: number, line: number): ObjectStatus | undefined {
    const { chart } = this;
    const isOwn = (at: number) => {
      const source = chart?.sourceOf(at);
      return source?.object.id === objectId && source.line === line;
    };
    return chart?.legendAt().find((entry) => isOwn(entry.line))?.status;
  }

  private linesOn({ objects, shownLines }: Pick<GraphBoard, 'objects' | 'shownLines'>): readonly ChosenLine[] {
    return [...shownLines].flatMap(([id, lines]) => {
      const record = objects.find((other) => other.id === id);
      const object = this.loadedObjects.get(id);
      if (!record || !object) return [];
      const offeredLines = linesOf(record, this.loadedObjects);
      return lines.flatMap((line) => {
        const boardLine = offeredLines.find((other) => other.line === line);
        return boardLine ? { ...boardLine, object } : [];
      });
    });
  }

  /** Where objects of the selected board are connected that have the same name as another one, by id. */
  get placesOfNamesakes(): ReadonlyMap<number, string> {
    const objects = this.selectedBoard.objects.flatMap(({ id }) => this.loadedObjects.get(id) ?? []);
    const namesakes = objects.filter(({ id, name }) => objects.some((other) => other.id !== id && other.name === name));
    if (!namesakes.length) return new Map();
    const controllers = controllerNames(this.services.lists.systemStates('devices').controllers);
    const placeOf = (object: CloudObject) =>
      [controllerLabel(object, controllers), !object.isSystem && connectionLabel(object)].filter(Boolean).join(' · ');
    return new Map(namesakes.map((object) => [object.id, placeOf(object)]));
  }

  /** The objects of the selected board that are neither loaded nor deleted. */
  get missingObjects(): readonly BoardObject[] {
    return this.selectedBoard.objects.filter(({ id }) => !this.loadedObjects.has(id) && !this.deletedIds.has(id));
  }

  /** The objects of the selected board that were deleted. */
  get deletedObjects(): readonly BoardObject[] {
    return this.selectedBoard.objects.filter(({ id }) => this.deletedIds.has(id));
  }

  async show(id: string): Promise<void> {
    if (this.isSaving || id === this.selectedId) return;
    runInAction(() => (this.selectedId = id));
    await this.loadObjects();
  }

  /** Loads the selected board's objects, on which its lines depend. */
  async loadObjects(): Promise<void> {
    const turn = this.turns.next();
    const { missingObjects } = this;
    if (missingObjects.length) {
      runInAction(() => {
        this.chart = undefined;
        this.isLoadingObjects = true;
      });
      const load = (object: BoardObject) =>
        this.loadObject(object).catch((failure: unknown) => {
          if (isNotFound(failure)) runInAction(() => this.deletedIds.add(object.id));
          else logLine(`graph board object ${object.id}: ${failure}`);
        });
      await Promise.all(missingObjects.map(load));
      if (turn.isOver) return;
    }
    runInAction(() => {
      const { id, saved } = this.selectedBoard;
      this.replaceBoard(parseBoard(id, saved, this.loadedObjects));
      this.isLoadingObjects = false;
      this.updateChart();
    });
  }

  /** Rejects if the object can't be loaded. */
  async loadObject({ id, type }: Pick<BoardObject, 'id' | 'type'>): Promise<void> {
    if (this.loadedObjects.has(id)) return;
    const { objects } = this.services;
    const object = await objects.fetchObject(id, typeCode(type).kind);
    if (dependsOnSettings(object.type)) {
      objects.openObject(object);
      await when(() => object.areSettingsLoaded, { timeout: settingsTimeout }).catch((late: unknown) =>
        logLine(`graph board object ${id} came without its settings: ${late}`),
      );
      objects.closeObject(object);
    }
    runInAction(() => this.loadedObjects.set(id, object));
  }

  /** Adds an empty board, or an imported one. */
  async add(content?: GraphBoard): Promise<void> {
    if (this.isSaving || this.isFull) return;
    const id = newId();
    if (content) this.importedId = id;
    const board = content ? withSaved({ ...content, id }, this.loadedObjects) : emptyBoard(id);
    runInAction(() => {
      this.boards = [...this.boards, board];
      this.selectedId = id;
    });
    await Promise.all([this.save(), this.loadObjects()]);
  }

  async remove({ id }: GraphBoard): Promise<void> {
    const at = this.boards.findIndex((board) => board.id === id);
    if (this.isSaving || at < 0) return;
    const remainingBoards = this.boards.filter((board) => board.id !== id);
    const isShown = id === this.selectedId;
    runInAction(() => {
      this.boards = remainingBoards.length ? remainingBoards : [emptyBoard(newId())];
      if (isShown) this.selectedId = this.boards[Math.min(at, this.boards.length - 1)]!.id;
    });
    await Promise.all([this.save(), isShown && this.loadObjects()]);
  }

  /** Imports the board of an old version: into the only board, if that is empty. */
  async importOld(): Promise<void> {
    const { oldBoard, boards } = this;
    if (!oldBoard || this.isBusy) return;
    runInAction(() => (this.oldBoard = undefined));
    const [onlyBoard] = boards;
    if (boards.length > 1 || onlyBoard!.objects.length) return this.add(oldBoard);
    const { id, saved } = onlyBoard!;
    this.importedId = id;
    this.replaceBoard(withSaved({ ...oldBoard, id, saved }, this.loadedObjects));
    await Promise.all([this.save(), this.loadObjects()]);
  }

  async setLines(object: BoardObject, lines: readonly number[]): Promise<void> {
    await this.changeBoard(setLines(this.selectedBoard, object, lines, this.loadedObjects));
  }

  async toggle(object: BoardObject): Promise<void> {
    await this.changeBoard(toggleObject(this.selectedBoard, object, this.loadedObjects));
  }

  async removeObject(object: BoardObject): Promise<void> {
    await this.changeBoard(removeObject(this.selectedBoard, object));
  }

  /** Saves the chart's period, which can change during another save if the chart fills the screen. */
  async setPeriod(period: ChartPeriod): Promise<void> {
    // Another waiting call may have started to save.
    while (this.isBusy) await when(() => !this.isBusy);
    this.replaceBoard(withSaved({ ...this.selectedBoard, period }, this.loadedObjects));
    await this.save();
  }

  /** Never rejects, but sets `hasSaveFailed`. The boards stay as they are, and can be saved again. */
  async save(): Promise<void> {
    runInAction(() => {
      this.isSaving = true;
      this.hasSaveFailed = false;
    });
    const { storedBoards, boards } = this;
    let leftOut: readonly GraphBoard[] = [];
    // Another phone may have changed other boards.
    const edit = (stored: Json | undefined) => {
      const merged = mergeBoards(storedBoards, boards, stored);
      leftOut = merged.leftOut;
      return merged.list;
    };
    const failure: unknown = await this.services.userSettings.edit(boardsPath, edit).then(
      () => this.showSaved(leftOut),
      (reason: unknown) => reason,
    );
    if (failure) logLine(`graph boards save failed: ${failure}`);
    runInAction(() => {
      this.isSaving = false;
      this.hasSaveFailed = failure !== undefined;
    });
  }

  /** Shows the account's boards, followed by those that it had no room for. */
  private showSaved(leftOut: readonly GraphBoard[]): void {
    const { loadedObjects, selectedBoard } = this;
    const { userSettings, combinedBoard } = this.services;
    this.storedBoards = userSettings.get(boardsPath);
    const boards = [...parseBoards(this.storedBoards, loadedObjects), ...leftOut];
    if (this.importedId !== undefined && !leftOut.some(({ id }) => id === this.importedId)) {
      this.importedId = undefined;
      void combinedBoard.remove();
    }
    const board = boards.find(({ id }) => id === selectedBoard.id) ?? boards[0]!;
    runInAction(() => {
      this.boards = boards;
      this.selectedId = board.id;
    });
    if (!isSameBoard(board, selectedBoard)) void this.loadObjects();
  }

  private async changeBoard(board: GraphBoard): Promise<void> {
    if (this.isBusy || board === this.selectedBoard) return;
    runInAction(() => {
      this.replaceBoard(withSaved(board, this.loadedObjects));
      this.updateChart();
    });
    await this.save();
  }

  private replaceBoard(board: GraphBoard): void {
    runInAction(() => (this.boards = this.boards.map((other) => (other.id === board.id ? board : other))));
  }

  private updateChart(): void {
    const { lines, selectedBoard } = this;
    this.chart =
      lines[0] && periodChart(this.services.charts, lines[0].object, chartLines(lines, this.placesOfNamesakes));
    this.chart?.setPeriod(selectedBoard.period);
  }

  private async loadBoards(): Promise<void> {
    const { userSettings, combinedBoard, owner } = this.services;
    // The user may have left the page while it was saving, and the cloud can still refuse that change.
    await when(() => !userSettings.isBusy(boardsPath));
    const [oldText] = await Promise.all([owner && combinedBoard.read(owner), userSettings.load()]);
    if (userSettings.error) throw userSettings.error;
    this.storedBoards = userSettings.get(boardsPath);
    const boards = parseBoards(this.storedBoards, this.loadedObjects);
    const oldBoard = parseOldBoard(oldText, this.loadedObjects);
    const isThere = oldBoard && boards.some((board) => isSameBoard(board, oldBoard));
    if (isThere) void combinedBoard.remove();
    runInAction(() => {
      this.boards = boards;
      this.selectedId = boards[0]!.id;
      this.oldBoard = isThere ? undefined : oldBoard;
    });
    void this.loadObjects();
  }
}
