import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { SecureStore } from '../../platform/secureStore';
import { failureCode } from '../api/errors';
import { failureText } from '../api/errorTexts';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { attempt, parseStored } from '../settings/storing';
import { codeIn } from './credentials';

/** A change that isn't confirmed by its code yet. Times are milliseconds since 1970. */
export interface PendingEmail {
  email: string;
  /** When the change began. */
  at: number;
  /** When the last code was sent. */
  sentAt: number;
}

const pendingLifetime = 3_600_000;
const resendPause = 30_000;
const alreadySent = 2008;
const noLongerPending = [2006, 2009];

/** Changes the account's e-mail. A pending change survives a restart. */
export class EmailChange {
  isBusy = false;
  error = '';
  pending: PendingEmail | undefined = undefined;
  private readonly key: string;

  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly secureStore: SecureStore,
    server: string,
    readonly currentEmail: string,
  ) {
    this.key = pendingKey(server, currentEmail);
    makeAutoObservable<EmailChange, 'newCabinet' | 'secureStore' | 'key'>(this, {
      pending: observableRef,
      currentEmail: false,
      newCabinet: false,
      secureStore: false,
      key: false,
    });
  }

  /** Restores a change that began less than an hour ago, and removes any other. */
  async load(): Promise<void> {
    const pending = await attempt('email change read failed: ', async () => {
      const stored = await this.secureStore.read(this.key);
      if (stored === undefined) return undefined;
      const storedChange = readPending(parseStored(stored));
      if (!storedChange) await this.secureStore.remove(this.key);
      return storedChange;
    });
    runInAction(() => (this.pending = pending));
  }

  /** Has a code sent to the new address. Resolves to whether one is on its way. */
  async send(address: string): Promise<boolean> {
    const email = address.trim();
    const outcome = await this.request('POST', 'users/email', { email });
    if (outcome !== 'done' && outcome !== alreadySent) return false;
    const now = Date.now();
    await this.savePending({ email, at: now, sentAt: now });
    return true;
  }

  /** Clears the error, which belongs to the previous address. */
  forgetError(): void {
    this.error = '';
  }

  async resend(): Promise<void> {
    const { pending } = this;
    if (!pending || secondsToResend(pending) > 0) return;
    if ((await this.request('PUT', 'users/email')) === 'done')
      await this.savePending({ ...pending, sentAt: Date.now() });
  }

  /** Takes the code or the link from the e-mail. Resolves to whether the address has changed. */
  async confirm(text: string): Promise<boolean> {
    const code = encodeURIComponent(codeIn(text));
    const isDone = (await this.request('PATCH', `users/email?code=${code}`)) === 'done';
    if (isDone) await this.savePending(undefined);
    return isDone;
  }

  /** Resolves to the error code of a refusal. */
  private async request(method: string, path: string, params?: JsonMap): Promise<'done' | number | undefined> {
    if (this.isBusy) return undefined;
    this.isBusy = true;
    this.error = '';
    try {
      await this.newCabinet.v3Call(path, method, params, { secret: true });
      return 'done';
    } catch (failure) {
      const code = failureCode(failure);
      runInAction(() => (this.error = failureText(failure)));
      if (code && noLongerPending.includes(code)) await this.savePending(undefined);
      return code;
    } finally {
      runInAction(() => (this.isBusy = false));
    }
  }

  private async savePending(pending: PendingEmail | undefined): Promise<void> {
    this.pending = pending;
    await attempt('email change save failed: ', () =>
      pending ? this.secureStore.write(this.key, JSON.stringify(pending)) : this.secureStore.remove(this.key),
    );
  }
}

/** The seconds until another code can be requested. */
export function secondsToResend({ sentAt }: PendingEmail, now = Date.now()): number {
  return Math.min(Math.max(Math.ceil((sentAt + resendPause - now) / 1000), 0), resendPause / 1000);
}

/** Each server and e-mail address has its own pending change. */
function pendingKey(server: string, email: string): string {
  const bytes = new TextEncoder().encode(`${server}|${email.toLowerCase()}`);
  const base64 = btoa(String.fromCharCode(...bytes));
  return `email-change.${base64.replaceAll('+', '-').replaceAll('/', '_')}`;
}

function readPending(stored: Json | undefined): PendingEmail | undefined {
  if (!isJsonMap(stored)) return undefined;
  const { email, at, sentAt = at } = stored;
  if (typeof email !== 'string' || !Number.isInteger(at) || !Number.isInteger(sentAt)) return undefined;
  const age = Date.now() - Number(at);
  return age >= 0 && age < pendingLifetime ? { email, at: Number(at), sentAt: Number(sentAt) } : undefined;
}
