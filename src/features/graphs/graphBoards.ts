import { computed, makeObservable, observable, observableRef, runInAction, when } from 'mobx';
import { isNotFound } from '../../core/api/errors';
import type { ObjectStatus } from '../../core/catalog/binding/status';
import type { Charts } from '../../core/charts/charts';
import { periodChart, type ChartPeriod, type PeriodHistory } from '../../core/charts/periodHistory';
import type { Json } from '../../core/json/json';
import { Loading } from '../../core/loading';
import { logLine } from '../../core/log/logLine';
import { typeCode } from '../../core/model/typeCode';
import type { CloudObject } from '../../core/objects/cloudObject';
import type { ObjectStore } from '../../core/objects/objectStore';
import type { CombinedBoard } from '../../core/settings/combinedBoard';
import type { UserSettings } from '../../core/settings/userSettings';
import { Turns } from '../../core/turns';
import { type BoardObject, chartLines, type ChosenLine, dependsOnSettings, linesOf } from './boardLines';
import { removeObject, setLines, toggleObject } from './choice';
import {
  emptyBoard,
  type GraphBoard,
  isSameBoard,
  largestBoardCount,
  mergeBoards,
  parseBoard,
  parseBoards,
  parseOldBoard,
  storeBoard,
} from './savedBoard';

const boardsPath = 'appearance.frontend.mobile.graphs.boards';
const settingsTimeout = 30_000;

interface BoardServices {
  userSettings: Pick<UserSettings, 'load' | 'state' | 'error' | 'get' | 'edit'>;
  objects: Pick<ObjectStore, 'fetchObject' | 'openObject' | 'closeObject'>;
  charts: Charts;
  combinedBoard: Pick<CombinedBoard, 'read' | 'remove'>;
  /** The phone's own user, who can import the board of an old version. */
  owner: string | undefined;
}

const newId = () => (Date.now() * 1000).toString(36);

/** The account's boards and the selected one. Each change is saved at once, and blocks others until then. */
export class GraphBoards {
  readonly answer = new Loading(() => this.read());
  boards: readonly GraphBoard[] = [];
  shownId = '';
  /** Replaced whenever its lines change. */
  chart: PeriodHistory | undefined = undefined;
  /** The board that an old version kept on the phone, until the user imports it. */
  oldBoard: GraphBoard | undefined = undefined;
  isSaving = false;
  hasSaveFailed = false;
  /** Whether the objects of the selected board are being loaded. */
  isLoadingObjects = false;
  readonly known = observable.map<number, CloudObject>({}, { deep: false });
  private readonly goneIds = observable.set<number>();
  /** The account's boards when last read or saved here: the base of the next merge. */
  private kept: Json | undefined;
  /** The imported board's id, until it is saved. */
  private importedId: string | undefined;
  private readonly turns = new Turns();

  constructor(private readonly services: BoardServices) {
    makeObservable(this, {
      boards: observableRef,
      shownId: observable,
      chart: observableRef,
      oldBoard: observableRef,
      isSaving: observable,
      hasSaveFailed: observable,
      isLoadingObjects: observable,
      shown: computed,
      lines: computed,
    });
  }

  open(): void {
    void this.answer.load();
  }

  close(): void {
    this.answer.close();
    this.turns.stop();
  }

  get shown(): GraphBoard {
    return this.boards.find(({ id }) => id === this.shownId) ?? emptyBoard('');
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
    return this.linesOn(this.shown);
  }

  /** The index of a line's colour, also for `lines` that aren't on the chart yet. */
  placeOf(object: BoardObject, line: number, lines = this.shown.chosen.get(object.id) ?? []): number {
    const { objects, chosen } = this.shown;
    const board = { objects: [...objects, object], chosen: new Map([...chosen, [object.id, lines]]) };
    const at = this.linesOn(board).findIndex((own) => own.object.id === object.id && own.line.line === line);
    return Math.max(at, 0);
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

  private linesOn({ objects, chosen }: Pick<GraphBoard, 'objects' | 'chosen'>): readonly ChosenLine[] {
    return [...chosen].flatMap(([id, lines]) => {
      const record = objects.find((other) => other.id === id);
      const object = this.known.get(id);
      if (!record || !object) return [];
      const offered = linesOf(record, this.known);
      return lines.flatMap((line) => {
        const own = offered.find((other) => other.line === line);
        return own ? { object, line: own } : [];
      });
    });
  }

  /** The objects of the selected board that are neither loaded nor deleted. */
  get missing(): readonly BoardObject[] {
    return this.shown.objects.filter(({ id }) => !this.known.has(id) && !this.goneIds.has(id));
  }

  /** The objects of the selected board that were deleted. */
  get gone(): readonly BoardObject[] {
    return this.shown.objects.filter(({ id }) => this.goneIds.has(id));
  }

  async show(id: string): Promise<void> {
    if (this.isSaving || id === this.shownId) return;
    runInAction(() => (this.shownId = id));
    await this.loadObjects();
  }

  /** Loads the selected board's objects, on which its lines depend. */
  async loadObjects(): Promise<void> {
    const turn = this.turns.next();
    const { missing } = this;
    if (missing.length) {
      runInAction(() => {
        this.chart = undefined;
        this.isLoadingObjects = true;
      });
      const load = (object: BoardObject) =>
        this.loadObject(object).catch((failure: unknown) => {
          if (isNotFound(failure)) runInAction(() => this.goneIds.add(object.id));
          else logLine(`graph board object ${object.id}: ${failure}`);
        });
      await Promise.all(missing.map(load));
      if (turn.isOver) return;
    }
    runInAction(() => {
      const { id, saved } = this.shown;
      this.put(parseBoard(id, saved, this.known));
      this.isLoadingObjects = false;
      this.draw();
    });
  }

  /** Rejects if the object can't be loaded. */
  async loadObject({ id, type }: Pick<BoardObject, 'id' | 'type'>): Promise<void> {
    if (this.known.has(id)) return;
    const { objects } = this.services;
    const object = await objects.fetchObject(id, typeCode(type).kind as 1 | 2);
    if (dependsOnSettings(object.type)) {
      objects.openObject(object);
      await when(() => object.areSettingsLoaded, { timeout: settingsTimeout }).catch((late: unknown) =>
        logLine(`graph board object ${id} came without its settings: ${late}`),
      );
      objects.closeObject(object);
    }
    runInAction(() => this.known.set(id, object));
  }

  /** Adds an empty board, or an imported one. */
  async add(content?: GraphBoard): Promise<void> {
    if (this.isSaving || this.isFull) return;
    const id = newId();
    if (content) this.importedId = id;
    const board = content ? { ...content, id, saved: storeBoard(content, this.known) } : emptyBoard(id);
    runInAction(() => {
      this.boards = [...this.boards, board];
      this.shownId = id;
    });
    await Promise.all([this.save(), this.loadObjects()]);
  }

  async remove({ id }: GraphBoard): Promise<void> {
    const at = this.boards.findIndex((board) => board.id === id);
    if (this.isSaving || at < 0) return;
    const others = this.boards.filter((board) => board.id !== id);
    const isShown = id === this.shownId;
    runInAction(() => {
      this.boards = others.length ? others : [emptyBoard(newId())];
      if (isShown) this.shownId = this.boards[Math.min(at, this.boards.length - 1)]!.id;
    });
    await Promise.all([this.save(), isShown && this.loadObjects()]);
  }

  /** Imports the board of an old version: into the only board, if that is empty. */
  async importOld(): Promise<void> {
    const { oldBoard, boards } = this;
    if (!oldBoard || this.isBusy) return;
    runInAction(() => (this.oldBoard = undefined));
    const [only] = boards;
    if (boards.length > 1 || only!.objects.length) return this.add(oldBoard);
    this.importedId = only!.id;
    const content = { ...oldBoard, id: only!.id, saved: only!.saved };
    this.put({ ...content, saved: storeBoard(content, this.known) });
    await Promise.all([this.save(), this.loadObjects()]);
  }

  async setLines(object: BoardObject, lines: readonly number[]): Promise<void> {
    await this.change(setLines(this.shown, object, lines, this.known));
  }

  async toggle(object: BoardObject): Promise<void> {
    await this.change(toggleObject(this.shown, object, this.known));
  }

  async removeObject(object: BoardObject): Promise<void> {
    await this.change(removeObject(this.shown, object));
  }

  /** Saves the chart's period, which can change during another save if the chart fills the screen. */
  async setPeriod(period: ChartPeriod): Promise<void> {
    // Another waiting call may have started to save.
    while (this.isBusy) await when(() => !this.isBusy);
    const board = { ...this.shown, period };
    this.put({ ...board, saved: storeBoard(board, this.known) });
    await this.save();
  }

  /** Never rejects, but sets `hasSaveFailed`. The boards stay as they are, and can be saved again. */
  async save(): Promise<void> {
    runInAction(() => {
      this.isSaving = true;
      this.hasSaveFailed = false;
    });
    const { kept, boards } = this;
    let leftOut: readonly GraphBoard[] = [];
    // Another phone may have changed other boards.
    const edit = (stored: Json | undefined) => {
      const merged = mergeBoards(kept, boards, stored);
      leftOut = merged.leftOut;
      return merged.list;
    };
    const failure: unknown = await this.services.userSettings.edit(boardsPath, edit).then(
      () => this.take(leftOut),
      (reason: unknown) => reason,
    );
    if (failure) logLine(`graph boards save failed: ${failure}`);
    runInAction(() => {
      this.isSaving = false;
      this.hasSaveFailed = failure !== undefined;
    });
  }

  /** Shows the account's boards, followed by those that it had no room for. */
  private take(leftOut: readonly GraphBoard[]): void {
    const { known, shown } = this;
    const { userSettings, combinedBoard } = this.services;
    this.kept = userSettings.get(boardsPath);
    const boards = [...parseBoards(this.kept, known), ...leftOut];
    if (this.importedId !== undefined && !leftOut.some(({ id }) => id === this.importedId)) {
      this.importedId = undefined;
      void combinedBoard.remove();
    }
    const now = boards.find(({ id }) => id === shown.id) ?? boards[0]!;
    runInAction(() => {
      this.boards = boards;
      this.shownId = now.id;
    });
    if (!isSameBoard(now, shown)) void this.loadObjects();
  }

  private async change(board: GraphBoard): Promise<void> {
    if (this.isBusy || board === this.shown) return;
    runInAction(() => {
      this.put({ ...board, saved: storeBoard(board, this.known) });
      this.draw();
    });
    await this.save();
  }

  private put(board: GraphBoard): void {
    runInAction(() => (this.boards = this.boards.map((other) => (other.id === board.id ? board : other))));
  }

  private draw(): void {
    const { lines, shown } = this;
    this.chart = lines[0] && periodChart(this.services.charts, lines[0].object, chartLines(lines));
    this.chart?.setPeriod(shown.period);
  }

  private async read(): Promise<void> {
    const { userSettings, combinedBoard, owner } = this.services;
    const [oldText] = await Promise.all([owner && combinedBoard.read(owner), userSettings.load()]);
    if (userSettings.state === 'failed') throw userSettings.error;
    this.kept = userSettings.get(boardsPath);
    const boards = parseBoards(this.kept, this.known);
    const oldBoard = parseOldBoard(oldText, this.known);
    const isThere = oldBoard && boards.some((board) => isSameBoard(board, oldBoard));
    if (isThere) void combinedBoard.remove();
    runInAction(() => {
      this.boards = boards;
      this.shownId = boards[0]!.id;
      this.oldBoard = isThere ? undefined : oldBoard;
    });
    void this.loadObjects();
  }
}
