import { makeAutoObservable, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Platform } from '../../platform/platform';
import { appVersion } from '../appVersion';
import { logLine } from '../log/logLine';

const requestLimit = 10_000;

type Device = Pick<Platform, 'http' | 'canOpen' | 'openOutside'>;

/** Whether the maker has published a newer version of the app, and where it is. */
export class AppUpdate {
  latestVersion = '';
  /** Whether the user has closed the banner for this version. */
  isDismissed = false;
  private canOpenStore = false;
  private runningCheck: Promise<void> | undefined;

  constructor(
    private readonly device: Device,
    readonly installed = appVersion,
  ) {
    makeAutoObservable<AppUpdate, 'device' | 'runningCheck'>(this, {
      device: false,
      runningCheck: false,
      installed: false,
    });
  }

  get isAvailable(): boolean {
    return this.downloadLink !== undefined && isNewerVersion(this.latestVersion, this.installed);
  }

  /** Concurrent calls share one request. Never rejects; after a failure the known version stays. */
  check(): Promise<void> {
    this.runningCheck ??= this.fetchLatestVersion()
      .catch((failure: unknown) => logLine(`Newest version not known: ${failure}`))
      .finally(() => (this.runningCheck = undefined));
    return this.runningCheck;
  }

  dismiss(): void {
    this.isDismissed = true;
  }

  /** Opens the store, or the app's package where there is no store. */
  async open(): Promise<void> {
    const { isAvailable, downloadLink } = this;
    if (isAvailable && downloadLink !== undefined) await this.device.openOutside(downloadLink);
  }

  private get downloadLink(): string | undefined {
    return this.canOpenStore ? buildSettings.store : buildSettings.package;
  }

  private async fetchLatestVersion(): Promise<void> {
    const { store, files } = buildSettings;
    const canOpenStore = store !== undefined && (await this.device.canOpen(store).catch(() => false));
    const url = `${files}/download/appVersion.txt`;
    const answer = await this.device.http({ url, method: 'GET', signal: AbortSignal.timeout(requestLimit) });
    const latest = (await new Response(answer.body).text()).trim();
    // The login page of a Wi-Fi network may answer in the server's place.
    if (answer.status !== 200 || !/^[\w.+-]{1,30}$/.test(latest)) throw new Error(`Status ${answer.status}`);
    runInAction(() => {
      if (latest !== this.latestVersion) this.isDismissed = false;
      this.latestVersion = latest;
      this.canOpenStore = canOpenStore;
    });
  }
}

/** Compares the parts as numbers: "2.10" is newer than "2.9". Missing and non-numeric parts count as 0. */
export function isNewerVersion(version: string, installed: string): boolean {
  if (!version || !installed) return false;
  const numbersOf = (text: string) => text.split('.').map((part) => (/^\d+$/.test(part) ? Number(part) : 0));
  const [newParts, oldParts] = [numbersOf(version), numbersOf(installed)];
  for (let index = 0; index < Math.max(newParts.length, oldParts.length); index++) {
    const difference = (newParts[index] ?? 0) - (oldParts[index] ?? 0);
    if (difference) return difference > 0;
  }
  return false;
}
