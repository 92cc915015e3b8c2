import { makeAutoObservable, runInAction } from 'mobx';
import { FormatFailure } from '../../core/api/errors';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { readJsonPath } from '../../core/json/read';
import { Loading } from '../../core/loading';
import { translate } from '../../core/texts/translate';

const path = 'v1/integration/token';
const secretly = { version: 1, quiet: true, secret: true } as const;
const shownCharacters = 6;

/** The key by which other software reads the account. The cloud shows it once: it lives as long as the page. */
export class ApiKey {
  /** Whether the account had one when the page was opened. */
  readonly answer = new Loading(() => this.ask());
  /** Whether it has one since the user has taken or ended one here. */
  private now: boolean | undefined = undefined;
  key: string | undefined = undefined;
  isMasked = true;
  isBusy = false;
  /** Nobody sees a key any more that comes now. */
  isLeft = false;

  /** @param oldCabinet undefined where no keys are given */
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'> | undefined) {
    makeAutoObservable<ApiKey, 'oldCabinet'>(this, { answer: false, oldCabinet: false });
  }

  /** The account has one, known here or not. */
  get exists(): boolean {
    return this.now ?? this.answer.value ?? false;
  }

  close(): void {
    this.answer.close();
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
        this.now = true;
      });
    });
  }

  /** Ends the access. What is known stays if the cloud refuses: the key works on then. */
  async revoke(): Promise<void> {
    await this.whileBusy(async () => {
      await this.oldCabinet?.legacyRequest(path, { ...secretly, method: 'DELETE' });
      runInAction(() => {
        this.now = false;
        this.key = undefined;
      });
    });
  }

  private async ask(): Promise<boolean> {
    if (!this.oldCabinet) return false;
    const answer = await this.oldCabinet.legacyRequest(path, { ...secretly, method: 'GET' });
    const exists = readJsonPath(['exists'], answer, 'boolean');
    // A new key would end one that is in use.
    if (exists === undefined) throw new FormatFailure('No word of a key in the answer');
    return exists;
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
