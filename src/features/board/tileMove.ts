import { makeAutoObservable, reaction, runInAction, when } from 'mobx';
import { tellMove } from '../../controls/migration/tellMove';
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
  private isAwaited = false;
  /** The ids of the workspaces before the move; undefined if it was running when the page opened. */
  private before: ReadonlySet<number> | undefined;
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
    makeAutoObservable<TileMove, 'app' | 'dashboard' | 'navigator' | 'before' | 'closing'>(this, {
      migration: false,
      app: false,
      dashboard: false,
      navigator: false,
      before: false,
      closing: false,
    });
  }

  get isUnderWay(): boolean {
    return this.migration.isRunning || this.isAwaited;
  }

  open(): void {
    const { board } = this.dashboard;
    const { signal } = this.closing;
    when(
      () => board.isLoaded,
      () => this.migration.open(),
      { signal },
    );
    const note = (isBusy: boolean) => {
      // Kept on a retry: an attempt whose response was lost may have brought workspaces too.
      if (isBusy) this.before ??= new Set(board.workspaces.map(({ id }) => id));
    };
    reaction(() => this.migration.isBusy, note, { signal });
    const isGoingOn = () => this.migration.isBusy || this.isUnderWay;
    reaction(isGoingOn, (isAwaited) => (this.dashboard.awaitsTiles = isAwaited), { signal });
  }

  close(): void {
    this.closing.abort();
    this.migration.close();
  }

  private async finish(end: MigrationResult): Promise<void> {
    if (end !== 'failed') {
      this.isAwaited = true;
      await this.until(() => this.arrived !== undefined, arrivalTimeout);
      runInAction(() => (this.isAwaited = false));
    }
    if (this.closing.signal.aborted) return;
    const arrived = end === 'failed' ? undefined : this.arrived;
    const isNew = arrived && this.before;
    const name =
      isNew && translate('widgetMigration.newBoard', workspaceTitle(arrived, this.dashboard.board.workspaces));
    tellMove(this.app.notices, 'widgets', end, name);
    this.before = undefined;
    await this.show(arrived, this.dashboard.workspace?.id);
  }

  /** Called if the move ended before the page opened. Its workspace opens once, if the user had left it running. */
  private async catchUp(end: MigrationResult): Promise<void> {
    const { dashboard } = this;
    if (!dashboard.awaitsTiles) return;
    runInAction(() => (dashboard.awaitsTiles = false));
    if (end !== 'failed') await this.show(this.arrived, dashboard.board.firstWorkspace);
  }

  /** Opens the new workspace once no page covers the board, unless the user has gone on to others or added tiles. */
  private async show(arrived: Workspace | undefined, shown: number | undefined): Promise<void> {
    const { dashboard, navigator } = this;
    if (!arrived) return;
    const hasGoneOn = () => !dashboard.isEmpty || dashboard.workspace?.id !== shown;
    await this.until(() => hasGoneOn() || navigator.entries.length === 1);
    if (!this.closing.signal.aborted && !hasGoneOn()) dashboard.selectWorkspace(arrived.id);
  }

  /** The last workspace with tiles that isn't known from before the move. */
  private get arrived(): Workspace | undefined {
    const { workspaces, tiles } = this.dashboard.board;
    return workspaces.findLast(
      ({ id }) => !this.before?.has(id) && tiles.some((tile) => tile.workspaceId === id && tile.object),
    );
  }

  /** Also resolves on a timeout, and when the page closes. */
  private async until(condition: () => boolean, timeout?: number): Promise<void> {
    await when(condition, { timeout, signal: this.closing.signal }).catch(() => undefined);
  }
}
