import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Access } from '../api/access';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { logLine } from '../log/logLine';
import type { SystemReport } from './migrationReports';

interface CloudMigrationServices {
  access: Access;
  newCabinet: Pick<NewCabinetClient, 'version' | 'accountRequest'>;
  foreground: Foreground;
}

const path = 'users/ze2_migration/cloud';
const pause = 60_000;
const mostHidden = 500;

/** What didn't come through unchanged when the cloud moved the user's controllers from the old cabinet. */
export class CloudMigration {
  /** Without what the user has hidden. */
  reports: readonly SystemReport[] = [];
  isHiding = false;
  hasHidingFailed = false;
  private readonly hidden = new Set<string>();
  private isLoaded = false;
  private isAsking = false;
  /** After one failure nothing is asked any more. */
  private isOver = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private unwatch = () => {};

  constructor(private readonly services: CloudMigrationServices) {
    makeAutoObservable<
      CloudMigration,
      'services' | 'hidden' | 'isLoaded' | 'isAsking' | 'isOver' | 'timer' | 'unwatch' | 'isKnown'
    >(this, {
      reports: observableRef,
      services: false,
      hidden: false,
      isLoaded: false,
      isAsking: false,
      isOver: false,
      timer: false,
      isKnown: false,
      unwatch: false,
    });
  }

  /** How many settings there is something to say of. */
  get count(): number {
    return this.reports.reduce((sum, { settings }) => sum + settings.length, 0);
  }

  /** Nothing will change any more. */
  private get isKnown(): boolean {
    return this.isLoaded && !this.reports.some(({ isRunning }) => isRunning);
  }

  /** Asks now, then each minute while the cloud is still at it. Only v4 servers tell. */
  start(): void {
    const { access, newCabinet, foreground } = this.services;
    if (access.cabinet !== 'new' || newCabinet.version !== 'v4') return;
    this.unwatch();
    this.unwatch = reaction(
      () => foreground.isActive,
      () => void this.ask(),
      { fireImmediately: true },
    );
  }

  close(): void {
    this.isOver = true;
    clearTimeout(this.timer);
    this.unwatch();
  }

  /** Hides all that is shown; false if the cloud hasn't taken it all. */
  async hide(): Promise<boolean> {
    const ids = this.reports.flatMap(({ settings }) => settings.map(({ id }) => id));
    if (this.isHiding || !ids.length) return false;
    this.isHiding = true;
    this.hasHidingFailed = false;
    try {
      for (let at = 0; at < ids.length; at += mostHidden) {
        const part = ids.slice(at, at + mostHidden);
        await this.services.newCabinet.accountRequest(`${path}/hide`, { params: { ids: part }, quiet: true });
        for (const id of part) this.hidden.add(id);
        this.take(this.reports);
      }
      return true;
    } catch (failure) {
      logLine(`Migration reports not hidden: ${failure}`);
      runInAction(() => (this.hasHidingFailed = true));
      return false;
    } finally {
      runInAction(() => (this.isHiding = false));
    }
  }

  private async ask(): Promise<void> {
    clearTimeout(this.timer);
    const { newCabinet, foreground } = this.services;
    if (this.isOver || this.isAsking || this.isKnown || !foreground.isActive) return;
    this.isAsking = true;
    try {
      const answer = await newCabinet.accountRequest(path, { method: 'GET', quiet: true, anyContent: true });
      const { readReports } = await import('./migrationReports');
      const reports = readReports(answer.content);
      if (this.isOver) return;
      this.isLoaded = true;
      this.take(reports);
    } catch (failure) {
      // The phone cuts connections while the app is hidden; that says nothing of the cloud.
      if (foreground.isActive) this.isOver = true;
      logLine(`Migration reports not loaded: ${failure}`);
    } finally {
      this.isAsking = false;
    }
    if (!this.isOver && !this.isKnown) this.timer = setTimeout(() => void this.ask(), pause);
  }

  private take(reports: readonly SystemReport[]): void {
    this.reports = reports.map((report) => ({
      ...report,
      settings: report.settings.filter(({ id }) => !this.hidden.has(id)),
    }));
  }
}
