import { makeAutoObservable, runInAction } from 'mobx';
import { FormatFailure, rethrowAsDoubt } from '../../core/api/errors';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { readJsonPath } from '../../core/json/read';
import { Loading, reloadAndRethrow } from '../../core/loading';
import { Queue } from '../../core/settings/storing';
import { translate } from '../../core/texts/translate';

const tokenPath = 'v1/integration/token';
const secretOptions = { version: 1, quiet: true, secret: true } as const;
const shownCharacters = 6;

/** The key with which other software reads the account. The cloud sends it once: it lasts as long as the page. */
export class ApiKey {
  /** Whether the account has a key. */
  readonly loading = new Loading(() => this.requests.run(() => this.fetchExistence()));
  key: string | undefined = undefined;
  isMasked = true;
  isBusy = false;
  /** Whether the page was closed, and a new key is no longer shown. */
  isClosed = false;
  private readonly requests = new Queue();

  /** @param oldCabinet undefined if the cabinet has no keys */
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'> | undefined) {
    makeAutoObservable<ApiKey, 'requests' | 'oldCabinet'>(this, { loading: false, requests: false, oldCabinet: false });
  }

  /** Whether the account has a key, known here or not. */
  get exists(): boolean {
    return this.loading.value ?? false;
  }

  close(): void {
    this.loading.close();
    this.isClosed = true;
    this.key = undefined;
  }

  get shownKey(): string | undefined {
    const { key, isMasked } = this;
    return key && isMasked ? key.slice(0, shownCharacters).padEnd(key.length, '*') : key;
  }

  unmask(): void {
    this.isMasked = false;
  }

  /** Requests a new key, which replaces an older one. */
  async request(): Promise<void> {
    await this.whileBusy(async () => {
      if (!this.oldCabinet) throw new Error(translate('apiKey.switchedOff'));
      const answer = await this.oldCabinet
        .legacyRequest(tokenPath, secretOptions)
        .catch((failure: unknown) => rethrowAsDoubt(failure, translate('apiKey.doubt')));
      const key = readJsonPath(['token'], answer, 'text');
      if (!key) throw new FormatFailure('No key in the answer');
      runInAction(() => {
        this.key = key;
        this.isMasked = true;
        this.loading.value = true;
      });
    });
  }

  /** Revokes the key. If the cloud refuses, the key still works, and so stays on the page. */
  async revoke(): Promise<void> {
    await this.whileBusy(async () => {
      await this.oldCabinet?.legacyRequest(tokenPath, { ...secretOptions, method: 'DELETE' });
      runInAction(() => {
        this.loading.value = false;
        this.key = undefined;
      });
    });
  }

  private async fetchExistence(): Promise<boolean> {
    if (!this.oldCabinet) return false;
    const answer = await this.oldCabinet.legacyRequest(tokenPath, { ...secretOptions, method: 'GET' });
    const exists = readJsonPath(['exists'], answer, 'boolean');
    // Requesting a new key would revoke one that is in use.
    if (exists === undefined) throw new FormatFailure('No word of a key in the answer');
    if (!exists) runInAction(() => (this.key = undefined));
    return exists;
  }

  private async whileBusy(action: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      await this.requests.run(action).catch(reloadAndRethrow(() => this.loading.load()));
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }
}
