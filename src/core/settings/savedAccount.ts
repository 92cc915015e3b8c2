import type { Preferences } from '../../platform/preferences';
import type { SecureStore } from '../../platform/secureStore';
import { readJsonPath } from '../json/read';
import { accountKey } from './accountKey';
import { attempt, parseStored, Queue } from './storing';

export interface StoredAccount {
  email: string;
  isAdmin: boolean;
  /** 1 if the user wants to be remembered. Missing while an administrator visits the account. */
  rememberMe?: number;
  /** Missing if it can't be read; the user then has to sign in again. */
  token?: string;
}

export const tokenKey = 'user_token';

export function writeAccount({ email, isAdmin, rememberMe }: StoredAccount): string {
  return JSON.stringify({ email, admin: Number(isAdmin), rememberme: rememberMe });
}

/** The account that survives a restart. Its token is kept in the secure store. No method ever rejects. */
export class SavedAccount {
  private readonly queue = new Queue();

  constructor(
    private readonly preferences: Preferences,
    private readonly secureStore: SecureStore,
  ) {}

  /** Also removes a token without an account. */
  load(): Promise<StoredAccount | undefined> {
    return this.queue.run(() => attempt('user load failed: ', () => this.read()));
  }

  /** After a sign-in. Without a token, the stored one is removed. */
  save(account: StoredAccount): Promise<void> {
    const { token } = account;
    return this.queue.run(() =>
      attempt('user save failed: ', async () => {
        // If the app is killed in between, there is no account, and never an account with another's token.
        await this.preferences.remove(accountKey);
        await this.secureStore.remove(tokenKey);
        if (token) await attempt('user secure save failed: ', () => this.secureStore.write(tokenKey, token));
        await this.preferences.write(accountKey, writeAccount(account));
      }),
    );
  }

  /** Changes the account's e-mail address. Its token stays, even if it can't be read. */
  rename(email: string): Promise<void> {
    return this.queue.run(() =>
      attempt('user rename failed: ', async () => {
        const account = await this.readAccount();
        if (account) await this.preferences.write(accountKey, writeAccount({ ...account, email }));
      }),
    );
  }

  /** Resolves to the removed token. */
  clear(): Promise<string | undefined> {
    return this.queue.run(async () => {
      await attempt('user prefs remove failed: ', () => this.preferences.remove(accountKey));
      const token = await attempt('user secure read failed: ', () => this.secureStore.read(tokenKey));
      await attempt('user secure remove failed: ', () => this.secureStore.remove(tokenKey));
      return token;
    });
  }

  private async read(): Promise<StoredAccount | undefined> {
    const account = await this.readAccount();
    if (!account) await this.secureStore.remove(tokenKey);
    const token = account && (await attempt('user secure read failed: ', () => this.secureStore.read(tokenKey)));
    return account && { ...account, token };
  }

  private async readAccount(): Promise<StoredAccount | undefined> {
    const stored = parseStored((await this.preferences.readText(accountKey)) ?? 'null');
    const email = readJsonPath(['email'], stored, 'text');
    const flag = (key: string) => readJsonPath([key], stored, 'integer');
    return email ? { email, isAdmin: flag('admin') === 1, rememberMe: flag('rememberme') } : undefined;
  }
}
