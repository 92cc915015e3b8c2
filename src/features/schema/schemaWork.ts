import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { failureText } from '../../core/api/errorTexts';
import type { CatalogCheck, CatalogVersions } from '../../core/catalog/catalogVersions';
import type { Channel } from '../../core/catalog/pointer';
import { translate } from '../../core/texts/translate';
import { Work } from '../../core/work';

/** What a schema page is doing, one thing at a time, and what came of it. */
export class SchemaWork {
  /** What a check has found. */
  found?: CatalogCheck;
  private readonly work = new Work();

  constructor(
    private readonly catalogs: CatalogVersions,
    private readonly checksAtOnce = false,
  ) {
    makeAutoObservable<SchemaWork, 'work'>(this, { found: observableRef, work: false });
  }

  get isBusy(): boolean {
    return this.work.isRunning;
  }

  get failure(): unknown {
    return this.work.failure;
  }

  open(): void {
    if (this.checksAtOnce) void this.check();
  }

  check(): Promise<void> {
    return this.run(() => this.ask());
  }

  changeChannel(channel: Channel): Promise<void> {
    return this.run(async () => {
      await this.catalogs.follow(channel);
      return this.ask();
    });
  }

  /** Leaves the choice to the channel again. */
  followChannel(): Promise<void> {
    return this.run(async () => {
      await this.catalogs.select('auto');
      const found = await this.ask();
      await this.catalogs.loadLibrary();
      if (found.status === 'failed') throw found.error;
      return found.status === 'appUpdateRequired' ? found : undefined;
    });
  }

  /** Begins nothing while something else runs. */
  async run(action: () => Promise<CatalogCheck | void>): Promise<void> {
    await this.work.run(async () => {
      this.found = undefined;
      const found = await action();
      runInAction(() => (this.found = found ?? undefined));
    });
  }

  forget(): void {
    this.work.forget();
    this.found = undefined;
  }

  private ask(): Promise<CatalogCheck> {
    return this.catalogs.check(this.catalogs.pointer!);
  }
}

/** What a check says to the user. A newer build that waits for the restart speaks for itself. */
export function checkText({ status, error, requiredVersion }: CatalogCheck): string | undefined {
  if (status === 'failed') return translate('Schema update failed', reasonText(error));
  if (status === 'downloaded') return translate('Schema saved without selection');
  if (status === 'staged') return undefined;
  return requiredVersion ? translate('Schema needs app update', requiredVersion) : translate('Schema is up to date');
}

/** Browsers tell a lost connection as a type error, in words of their own. */
export function reasonText(reason: unknown): string {
  if (reason instanceof TypeError) return failureText(reason);
  return reason instanceof Error ? reason.message : String(reason);
}
