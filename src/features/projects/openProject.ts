import { makeObservable, observable, observableRef, reaction, runInAction, when } from 'mobx';
import { isRefusal } from '../../core/api/errors';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { ProjectBoard, type ProjectTile } from '../../core/projects/projectBoard';

/** The state of a project's page: the board, and the element that the user has selected. */
export class OpenProject {
  board: ProjectBoard;
  private selectedId: number | undefined = undefined;
  private nextBoard: ProjectBoard | undefined;
  private isClosed = false;
  private stopWatching: (() => void) | undefined;

  constructor(
    private readonly hub: Pick<Hub, 'lists' | 'objects'>,
    readonly id: number,
    /** Called after each attempt to save the project's settings. */
    readonly onEdited?: () => void,
  ) {
    this.board = this.makeBoard();
    makeObservable<OpenProject, 'selectedId'>(this, { board: observableRef, selectedId: observable });
  }

  open(): void {
    void this.board.refresh();
    const { foreground } = this.hub.lists.services;
    // A save needs the latest changes by others, and no event reports that a project was deleted.
    this.stopWatching = reaction(
      () => foreground?.isActive,
      (isBack) => isBack && void this.board.reload(),
    );
  }

  close(): void {
    this.isClosed = true;
    this.stopWatching?.();
    this.board.close();
    this.nextBoard?.close();
  }

  get selectedTile(): ProjectTile | undefined {
    return this.board.tiles.find(({ id }) => id === this.selectedId);
  }

  get showsNames(): boolean {
    return readJsonPath(['settings', 'names'], this.board.project?.json, 'boolean') ?? true;
  }

  select(id: number | undefined): void {
    runInAction(() => (this.selectedId = id));
  }

  /** Pauses while another project covers this one. Then the old state stays until the new one has loaded. */
  async pauseDuring(visit: Promise<unknown>): Promise<void> {
    this.board.close();
    await visit;
    if (this.isClosed) return;
    const newBoard = this.makeBoard();
    this.nextBoard?.close();
    this.nextBoard = newBoard;
    // The picture may take minutes to load again.
    runInAction(() => (newBoard.picture.value = this.board.picture.value));
    await newBoard.refresh();
    // Without a connection, the new one loads by itself as soon as it can.
    await when(() => newBoard.isClosed || isRefusal(newBoard.failure) || newBoard.isLoaded);
    if (!newBoard.isClosed) runInAction(() => (this.board = newBoard));
  }

  private makeBoard() {
    const { lists, objects } = this.hub;
    return new ProjectBoard(lists.feeds, objects, this.id, lists.services.newCabinet);
  }
}
