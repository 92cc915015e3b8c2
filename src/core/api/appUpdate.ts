import { makeAutoObservable, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Platform } from '../../platform/platform';
import { appVersion } from '../appVersion';
import { logLine } from '../log/logLine';

const patience = 10_000;

type Device = Pick<Platform, 'http' | 'canOpen' | 'openOutside'>;

/** Whether the maker has published a newer version of the app, and where it is. */
export class AppUpdate {
  latest = '';
  /** Whether the user has closed the banner for this version. */
  isDismissed = false;
  private canOpenStore = false;
  private running: Promise<void> | undefined;

  constructor(
    private readonly device: Device,
    readonly installed = appVersion,
  ) {
    makeAutoObservable<AppUpdate, 'device' | 'running'>(this, { device: false, running: false, installed: false });
  }

  get isAvailable(): boolean {
    return this.link !== undefined && isNewerVersion(this.latest, this.installed);
  }

  /** Concurrent calls share one request. Never rejects; after a failure the known version stays. */
  check(): Promise<void> {
    this.running ??= this.ask()
      .catch((failure: unknown) => logLine(`Newest version not known: ${failure}`))
      .finally(() => (this.running = undefined));
    return this.running;
  }

  dismiss(): void {
    this.isDismissed = true;
  }

  /** Opens the store, or the app's package where there is no store. */
  async open(): Promise<void> {
    if (this.isAvailable) await this.device.openOutside(this.link!);
  }

  private get link(): string | undefined {
    return this.canOpenStore ? buildSettings.store : buildSettings.package;
  }

  private async ask(): Promise<void> {
    const { store, files } = buildSettings;
    const canOpenStore = store !== undefined && (await this.device.canOpen(store).catch(() => false));
    const url = `${files}/download/appVersion.txt`;
    const answer = await this.device.http({ url, method: 'GET', signal: AbortSignal.timeout(patience) });
    const latest = (await new Response(answer.body).text()).trim();
    // The login page of a Wi-Fi network may answer in the server's place.
    if (answer.status !== 200 || !/^[\w.+-]{1,30}$/.test(latest)) throw new Error(`Status ${answer.status}`);
    runInAction(() => {
      if (latest !== this.latest) this.isDismissed = false;
      this.latest = latest;
      this.canOpenStore = canOpenStore;
    });
  }
}

/** Compares the parts as numbers: "2.10" is newer than "2.9". Missing and non-numeric parts count as 0. */
export function isNewerVersion(one: string, other: string): boolean {
  if (!one || !other) return false;
  const numbers = (version: string) => version.split('.').map((part) => (/^\d+$/.test(part) ? Number(part) : 0));
  const [first, second] = [numbers(one), numbers(other)];
  for (let at = 0; at < Math.max(first.length, second.length); at++) {
    const difference = (first[at] ?? 0) - (second[at] ?? 0);
    if (difference) return difference > 0;
  }
  return false;
}
