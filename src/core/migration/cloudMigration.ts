import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { Access } from '../api/access';
import type { Foreground } from '../api/foreground';
import type { NewCabinetClient } from '../api/newCabinet';
import { isBrokenOff } from '../loading';
import { logLine } from '../log/logLine';
import type { SystemReport } from './migrationReports';

interface CloudMigrationServices {
  access: Access;
  newCabinet: Pick<NewCabinetClient, 'version' | 'accountRequest'>;
  foreground: Foreground;
}

const path = 'users/ze2_migration/cloud';
const pollInterval = 60_000;
const batchSize = 500;

/** The settings that were changed or lost when the cloud moved the user's controllers from the old cabinet. */
export class CloudMigration {
  /** Without the settings that the user has hidden. */
  reports: readonly SystemReport[] = [];
  isHiding = false;
  hasHidingFailed = false;
  private readonly hiddenIds = new Set<string>();
  private isLoading = false;
  /** Whether to load nothing more: the reports are final, a load has failed, or the user has signed out. */
  private isOver = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private stopWatching = () => {};

  constructor(private readonly services: CloudMigrationServices) {
    makeAutoObservable<CloudMigration, 'services' | 'hiddenIds' | 'isLoading' | 'isOver' | 'timer' | 'stopWatching'>(
      this,
      {
        reports: observableRef,
        services: false,
        hiddenIds: false,
        isLoading: false,
        isOver: false,
        timer: false,
        stopWatching: false,
      },
    );
  }

  /** The number of settings in the reports. */
  get count(): number {
    return this.reports.reduce((sum, { settings }) => sum + settings.length, 0);
  }

  /** Loads the reports now, then every minute until they are final. Only v4 servers have them. */
  start(): void {
    const { access, newCabinet, foreground } = this.services;
    if (access.cabinet !== 'new' || newCabinet.version !== 'v4') return;
    this.stopWatching();
    this.stopWatching = reaction(
      () => foreground.isActive,
      () => void this.loadReports(),
      { fireImmediately: true },
    );
  }

  close(): void {
    this.isOver = true;
    clearTimeout(this.timer);
    this.stopWatching();
  }

  /** Hides all settings that are shown; false if the cloud hasn't accepted all of it. */
  async hide(): Promise<boolean> {
    const ids = this.reports.flatMap(({ settings }) => settings.map(({ id }) => id));
    if (this.isHiding || !ids.length) return false;
    this.isHiding = true;
    this.hasHidingFailed = false;
    try {
      for (let at = 0; at < ids.length; at += batchSize) {
        const batch = ids.slice(at, at + batchSize);
        await this.services.newCabinet.accountRequest(`${path}/hide`, { params: { ids: batch }, quiet: true });
        for (const id of batch) this.hiddenIds.add(id);
        this.showReports(this.reports);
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

  private async loadReports(): Promise<void> {
    clearTimeout(this.timer);
    const { newCabinet, foreground } = this.services;
    if (this.isOver || this.isLoading || !foreground.isActive) return;
    this.isLoading = true;
    try {
      const response = await newCabinet.accountRequest(path, { method: 'GET', quiet: true, anyContent: true });
      const { readReports } = await import('./migrationReports');
      const reports = readReports(response.content);
      if (this.isOver) return;
      this.showReports(reports);
      this.isOver = !reports.some(({ isRunning }) => isRunning);
    } catch (failure) {
      // In the background the phone cuts connections. Such a failure doesn't count, even if it arrives on the return.
      if (foreground.isActive && !isBrokenOff(failure)) this.isOver = true;
      logLine(`Migration reports not loaded: ${failure}`);
    } finally {
      this.isLoading = false;
    }
    if (!this.isOver) this.timer = setTimeout(() => void this.loadReports(), pollInterval);
  }

  private showReports(reports: readonly SystemReport[]): void {
    this.reports = reports.map((report) => ({
      ...report,
      settings: report.settings.filter(({ id }) => !this.hiddenIds.has(id)),
    }));
  }
}
