import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Access } from '../api/access';
import { FormatFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { Loading } from '../loading';
import { type Turn, Turns } from '../turns';
import { sessionEndOptions } from './bearer';

/** A session of the account on one of its devices. */
export class AccountSession {
  readonly id: number;
  readonly isCurrent: boolean;

  constructor(private readonly json: JsonMap) {
    this.id = Number(json.id);
    this.isCurrent = json.current === true;
  }

  /** The browser, or the place's raw user agent. */
  get name(): string {
    return joinTexts(' ', this.client('browser'), this.client('browser_version')) || this.client('user_agent');
  }

  get system(): string {
    return this.client('os');
  }

  get device(): 'tablet' | 'phone' | 'computer' {
    const kind = this.client('device_type').toLowerCase();
    if (kind.includes('tablet')) return 'tablet';
    return kind.includes('mobile') || kind.includes('phone') ? 'phone' : 'computer';
  }

  /** The service technician who has opened the account, if one has; empty if the name is unknown. */
  get technician(): string | undefined {
    if (this.actor('actor_type') !== 'technician') return undefined;
    const name = joinTexts(' ', this.actor('second_name'), this.actor('first_name'), this.actor('middle_name'));
    // Spaces and hyphens at which the number doesn't break.
    const phone = this.actor('phone').replaceAll(' ', '\u00a0').replaceAll('-', '\u2011');
    return joinTexts(' · ', name, phone, this.actor('email'));
  }

  private client(key: string): string {
    return readJsonPath(['user_agent', key], this.json, 'text')?.trim() ?? '';
  }

  private actor(key: string): string {
    return readJsonPath(['actor', key], this.json, 'text')?.trim() ?? '';
  }
}

function joinTexts(separator: string, ...texts: string[]): string {
  return texts.filter(Boolean).join(separator);
}

/** The places where the account is signed in, this one first. They can be signed out from here. */
export class SessionList {
  readonly loading = new Loading(() => this.fetch());
  isEnding = false;
  endFailure: unknown = undefined;
  /** What the last request has signed out. */
  ended: 'one' | 'others' | undefined = undefined;
  private readonly turn: Turn;

  constructor(
    private readonly newCabinet: NewCabinetClient,
    private readonly access: Access,
  ) {
    this.turn = new Turns(() => access.epoch).next();
    makeAutoObservable<SessionList, 'newCabinet' | 'access' | 'turn'>(this, {
      loading: false,
      endFailure: observableRef,
      newCabinet: false,
      access: false,
      turn: false,
    });
  }

  /** False once the account, its token or server has changed, which makes this list stale. */
  get isValid(): boolean {
    return !this.turn.isOver;
  }

  get isLoading(): boolean {
    return this.loading.state === 'loading';
  }

  /** Empty while they are loading, or after a failure. */
  get sessions(): AccountSession[] {
    return this.isValid && this.loading.state === 'loaded' ? (this.loading.value ?? []) : [];
  }

  get canEndOthers(): boolean {
    return !this.isEnding && this.sessions[0]?.isCurrent === true && !this.sessions.at(-1)!.isCurrent;
  }

  open(): void {
    void this.loading.load();
  }

  close(): void {
    this.loading.close();
  }

  async reload(): Promise<void> {
    if (this.isValid && !this.isEnding && !this.isLoading) await this.loading.load();
  }

  /** Signs out one place, or all but this one. Resolves to whether that succeeded. */
  async end(place?: AccountSession): Promise<boolean> {
    if (!this.isValid || this.isEnding || this.isLoading) return false;
    this.isEnding = true;
    this.endFailure = undefined;
    this.ended = undefined;
    const tokenOptions = place?.isCurrent ? sessionEndOptions(this.access) : {};
    try {
      const path = place ? `users/sessions/${place.id}` : 'users/sessions';
      await this.newCabinet.accountRequest(path, { method: 'DELETE', quiet: true, ...tokenOptions });
      runInAction(() => (this.ended = place ? 'one' : 'others'));
      if (!place?.isCurrent) await this.loading.load();
      return true;
    } catch (failure) {
      runInAction(() => (this.endFailure = failure));
      // The cloud may have ended the session, and only its answer got lost. Without a connection, the list stays.
      const sessions = await this.fetch().catch(() => this.loading.value);
      runInAction(() => (this.loading.value = sessions));
      return false;
    } finally {
      runInAction(() => (this.isEnding = false));
    }
  }

  private async fetch(): Promise<AccountSession[]> {
    const { sessions } = await this.newCabinet.v3Call('users/sessions', 'GET');
    if (!Array.isArray(sessions)) throw new FormatFailure('Missing sessions');
    const places = sessions
      .filter((entry) => isJsonMap(entry) && Number.isInteger(entry.id))
      .map((entry) => new AccountSession(entry as JsonMap));
    return places.toSorted((a, b) => Number(b.isCurrent) - Number(a.isCurrent));
  }
}
