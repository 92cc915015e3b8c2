import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { failureText } from '../../core/api/errorTexts';
import type { CatalogCheck, CatalogVersions } from '../../core/catalog/catalogVersions';
import type { Channel } from '../../core/catalog/pointer';
import { TaskRunner } from '../../core/taskRunner';
import { translate } from '../../core/texts/translate';

/** Runs the actions of a schema page, one at a time, and holds their result. */
export class SchemaActions {
  /** The result of the last check. */
  checkResult?: CatalogCheck;
  private readonly runner = new TaskRunner();

  constructor(
    private readonly catalogs: CatalogVersions,
    private readonly checksAtOnce = false,
  ) {
    makeAutoObservable<SchemaActions, 'runner'>(this, { checkResult: observableRef, runner: false });
  }

  get isBusy(): boolean {
    return this.runner.isRunning;
  }

  get failure(): unknown {
    return this.runner.failure;
  }

  open(): void {
    if (this.checksAtOnce) void this.check();
  }

  check(): Promise<void> {
    return this.run(() => this.checkChannel());
  }

  changeChannel(channel: Channel): Promise<void> {
    return this.run(async () => {
      await this.catalogs.switchChannel(channel);
      return this.checkChannel();
    });
  }

  /** Unpins the schema, and follows the channel again. */
  followChannel(): Promise<void> {
    return this.run(async () => {
      await this.catalogs.select('auto');
      const result = await this.checkChannel();
      await this.catalogs.loadLibrary();
      if (result.status === 'failed') throw result.error;
      return result.status === 'appUpdateRequired' ? result : undefined;
    });
  }

  /** A no-op while another action runs. */
  async run(action: () => Promise<CatalogCheck | void>): Promise<void> {
    await this.runner.run(async () => {
      this.checkResult = undefined;
      const result = await action();
      runInAction(() => (this.checkResult = result ?? undefined));
    });
  }

  clearResult(): void {
    this.runner.clearFailure();
    this.checkResult = undefined;
  }

  private checkChannel(): Promise<CatalogCheck> {
    return this.catalogs.check(this.catalogs.pointerAddress!);
  }
}

/** The message for a check's result. A staged schema is already listed as pending. */
export function checkText({ status, error, requiredVersion }: CatalogCheck): string | undefined {
  if (status === 'failed') return translate('Schema update failed', reasonText(error));
  if (status === 'downloaded') return translate('Schema saved without selection');
  if (status === 'staged') return undefined;
  return requiredVersion ? translate('Schema needs app update', requiredVersion) : translate('Schema is up to date');
}

/** Browsers report a lost connection as a `TypeError` with their own message. */
export function reasonText(reason: unknown): string {
  if (reason instanceof TypeError) return failureText(reason);
  return reason instanceof Error ? reason.message : String(reason);
}
