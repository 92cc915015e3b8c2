import { makeAutoObservable, reaction, runInAction, when } from 'mobx';
import { showMoveResult } from '../../controls/migration/showMoveResult';
import type { App } from '../../core/app';
import type { Dashboard } from '../../core/board/dashboard';
import type { Workspace } from '../../core/board/layout';
import { Migration, type MigrationResult } from '../../core/migration/migration';
import { translate } from '../../core/texts/translate';
import type { AppNavigator } from '../../ui/navigation/navigator';
import { workspaceTitle } from './workspaceTitle';

const arrivalTimeout = 30_000;

/** Brings tiles over from the old cabinet. They get a new workspace, which opens if the selected one is empty. */
export class TileMove {
  readonly migration: Migration;
  /** Whether the move has ended, but its workspace hasn't arrived. */
  private awaitsWorkspace = false;
  /** The ids of the workspaces before the move; undefined if it was running when the page opened. */
  private earlierIds: ReadonlySet<number> | undefined;
  private readonly closing = new AbortController();

  constructor(
    private readonly app: Pick<App, 'newCabinet' | 'foreground' | 'notices'>,
    private readonly dashboard: Pick<Dashboard, 'board' | 'workspace' | 'isEmpty' | 'selectWorkspace' | 'awaitsTiles'>,
    private readonly navigator: Pick<AppNavigator, 'entries'>,
  ) {
    const { newCabinet, foreground } = app;
    this.migration = new Migration(
      'widgets',
      newCabinet,
      foreground,
      (end) => void this.finish(end),
      (end) => void this.catchUp(end),
    );
    makeAutoObservable<TileMove, 'app' | 'dashboard' | 'navigator' | 'earlierIds' | 'closing'>(this, {
      migration: false,
      app: false,
      dashboard: false,
      navigator: false,
      earlierIds: false,
      closing: false,
    });
  }

  /** 'running' until the new workspace has arrived; undefined before and after the move. */
  get phase(): 'starting' | 'running' | undefined {
    if (this.migration.isRunning || this.awaitsWorkspace) return 'running';
    return this.migration.isBusy ? 'starting' : undefined;
  }

  open(): void {
    const { dashboard, migration } = this;
    const { board } = dashboard;
    const { signal } = this.closing;
    when(
      () => board.isLoaded,
      () => migration.open(),
      { signal },
    );
    reaction(
      () => this.phase,
      (phase) => {
        dashboard.awaitsTiles = phase !== undefined;
        // Kept on a retry: an attempt whose response was lost may have brought workspaces too.
        if (phase === 'starting') this.earlierIds ??= new Set(board.workspaces.map(({ id }) => id));
      },
      { signal },
    );
  }

  close(): void {
    this.closing.abort();
    this.migration.close();
  }

  private async finish(result: MigrationResult): Promise<void> {
    const workspace = result === 'failed' ? undefined : await this.waitForWorkspace();
    if (this.closing.signal.aborted) return;
    const { board, workspace: selectedWorkspace } = this.dashboard;
    // Without the earlier ids, the workspace may have been there before the move.
    const newTitle = workspace && this.earlierIds && workspaceTitle(workspace, board.workspaces);
    const details = newTitle && translate('widgetMigration.newBoard', newTitle);
    showMoveResult(this.app.notices, 'widgets', result, details);
    this.earlierIds = undefined;
    await this.openWorkspace(workspace, selectedWorkspace?.id);
  }

  /** The workspace that the move has created; undefined if it doesn't arrive in time. */
  private async waitForWorkspace(): Promise<Workspace | undefined> {
    this.awaitsWorkspace = true;
    await this.waitUntil(() => this.newWorkspace !== undefined, arrivalTimeout);
    runInAction(() => (this.awaitsWorkspace = false));
    return this.newWorkspace;
  }

  /** Called if the move ended before the page opened. Its workspace opens once, if the user had left it running. */
  private async catchUp(result: MigrationResult): Promise<void> {
    const { dashboard } = this;
    if (!dashboard.awaitsTiles) return;
    runInAction(() => (dashboard.awaitsTiles = false));
    if (result !== 'failed') await this.openWorkspace(this.newWorkspace, dashboard.board.firstWorkspace);
  }

  /** Opens the new workspace once no page covers the board, unless the user has gone on to others or added tiles. */
  private async openWorkspace(workspace: Workspace | undefined, selectedId: number | undefined): Promise<void> {
    const { dashboard, navigator } = this;
    if (!workspace) return;
    const isStillEmpty = () => dashboard.isEmpty && dashboard.workspace?.id === selectedId;
    await this.waitUntil(() => !isStillEmpty() || navigator.entries.length === 1);
    if (!this.closing.signal.aborted && isStillEmpty()) dashboard.selectWorkspace(workspace.id);
  }

  /** The last workspace with tiles that isn't known from before the move. */
  private get newWorkspace(): Workspace | undefined {
    const { workspaces, tiles } = this.dashboard.board;
    return workspaces.findLast(
      ({ id }) => !this.earlierIds?.has(id) && tiles.some((tile) => tile.workspaceId === id && tile.object),
    );
  }

  /** Also resolves on a timeout, and when the page closes. */
  private async waitUntil(condition: () => boolean, timeout?: number): Promise<void> {
    await when(condition, { timeout, signal: this.closing.signal }).catch(() => undefined);
  }
}
