import { makeAutoObservable, runInAction } from 'mobx';
import { FormatFailure } from '../../core/api/errors';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { readJsonPath } from '../../core/json/read';
import { logLine } from '../../core/log/logLine';
import { translate } from '../../core/texts/translate';

const path = 'v1/integration/token';
const secretly = { version: 1, quiet: true, secret: true } as const;
const shownCharacters = 6;

/** The key by which other software reads the account. The cloud shows it once: it lives as long as the page. */
export class ApiKey {
  /** The account has one, known here or not. */
  exists = false;
  key: string | undefined = undefined;
  isMasked = true;
  isBusy = false;
  /** Nobody sees a key any more that comes now. */
  isLeft = false;

  /** @param oldCabinet undefined where no keys are given */
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'> | undefined) {
    makeAutoObservable<ApiKey, 'oldCabinet'>(this, { oldCabinet: false });
  }

  open(): void {
    if (!this.oldCabinet) return;
    this.oldCabinet.legacyRequest(path, { ...secretly, method: 'GET' }).then(
      (answer) =>
        runInAction(() => {
          if (!this.isBusy && !this.key) this.exists = readJsonPath(['exists'], answer, 'boolean') ?? false;
        }),
      (failure: unknown) => logLine(`API key not known: ${failure}`),
    );
  }

  close(): void {
    this.isLeft = true;
    this.key = undefined;
  }

  get shownKey(): string | undefined {
    const { key, isMasked } = this;
    return key && isMasked ? key.slice(0, shownCharacters).padEnd(key.length, '*') : key;
  }

  unmask(): void {
    this.isMasked = false;
  }

  /** A new key; an older one is of no use from then on. */
  async request(): Promise<void> {
    await this.whileBusy(async () => {
      if (!this.oldCabinet) throw new Error(translate('apiKey.switchedOff'));
      const answer = await this.oldCabinet.legacyRequest(path, secretly);
      const key = readJsonPath(['token'], answer, 'text');
      if (!key) throw new FormatFailure('No key in the answer');
      runInAction(() => {
        this.key = key;
        this.isMasked = true;
        this.exists = true;
      });
    });
  }

  /** Ends the access. What is known stays if the cloud refuses: the key works on then. */
  async revoke(): Promise<void> {
    await this.whileBusy(async () => {
      await this.oldCabinet?.legacyRequest(path, { ...secretly, method: 'DELETE' });
      runInAction(() => {
        this.exists = false;
        this.key = undefined;
      });
    });
  }

  private async whileBusy(work: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      await work();
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }
}
