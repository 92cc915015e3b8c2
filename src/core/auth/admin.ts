import { makeAutoObservable, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { SecureStore } from '../../platform/secureStore';
import type { Access } from '../api/access';
import { AnswerFailure, failureDetails, FormatFailure, RightsFailure, SessionFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { adminAddressFor, originOf } from '../api/servers';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { adminSessionKey } from '../settings/oldData';
import { attempt, parseStored } from '../settings/storing';
import { readDateText } from '../texts/dateText';
import { StaleAnswer, Turns } from '../turns';
import { bearerOptions } from './bearer';
import type { Credentials } from './credentials';
import type { Entrance } from './session';

const pageSize = '20';
const requestLimit = 15_000;
const restoreLimit = 5_000;

/** A failure of the admin service, with a message for the user. */
class AdminFailure extends Error {
  override readonly name = 'AdminFailure';
  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message);
  }
}

export function adminFailureText(failure: unknown): string {
  return failure instanceof AdminFailure ? failure.message : 'Не удалось связаться с сервером. Повторите попытку.';
}

/** A user as the console lists them. */
export interface AdminUser {
  id: number;
  email: string;
  name: string;
  systemCount: number;
  created?: Date;
  lastActive?: Date;
  isConfirmed: boolean;
  isPremium: boolean;
  comment: string;
  migration: string;
}

interface AdminServices {
  access: Access;
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
  secureStore: SecureStore;
}

interface AdminRequest {
  method?: string;
  params?: JsonMap;
  timeout?: number;
  /** Replaces the session's own token. */
  token?: string;
}

/** The administrator's sign-in, separate from that of a user. */
export class AdminSession {
  token = '';
  canEnterAccounts = false;
  /** The cabinet whose users the administrator looks after. */
  accountAddress = '';
  private address = '';
  /** The user whose token the old cabinet's administrator used last. */
  private visit: { ownToken: string; userToken: string; name: string } | undefined;
  private readonly turns = new Turns();
  private endAllSessions = () => this.signOut();

  constructor(private readonly services: AdminServices) {
    makeAutoObservable<AdminSession, 'services' | 'address' | 'visit' | 'turns' | 'endAllSessions'>(this, {
      services: false,
      address: false,
      visit: false,
      turns: false,
      endAllSessions: false,
    });
  }

  /** Sets what runs when the service refuses the session: it ends an opened account first, then the session itself. */
  onRefused(endAll: () => Promise<void>): void {
    this.endAllSessions = endAll;
  }

  get isSignedIn(): boolean {
    return this.token !== '';
  }

  /** Signs in to the admin service that belongs to a cabinet's address. */
  async signIn({ email, password }: Credentials, server: string): Promise<void> {
    const address = adminAddress(server);
    await this.signOut();
    const turn = this.turns.next();
    this.address = address;
    runInAction(() => (this.accountAddress = originOf(server)));
    const params = { email: email.trim(), password };
    const token = tokenIn(await this.request('auth/login', { method: 'POST', params }));
    const canEnterAccounts = await this.checkRights(token);
    // A link from an e-mail has signed everyone out meanwhile.
    if (turn.isOver) throw new StaleAnswer();
    await this.saveSession(token, canEnterAccounts);
  }

  /**
   * Restores the session of the last run. Never rejects; without a network the session stays valid. Resolves to false
   * if it is over: the caller ends an opened account, then calls `signOut`.
   */
  async restore(): Promise<boolean> {
    const storedSession = await attempt('admin session read failed: ', () => this.readStoredSession());
    if (!storedSession) return true;
    const addresses = storedAddresses(storedSession);
    if (!addresses) return false;
    this.address = addresses.admin;
    runInAction(() => {
      this.accountAddress = addresses.accounts;
      this.canEnterAccounts = storedSession.can_enter_accounts === true;
      this.token = String(storedSession.token);
    });
    try {
      await this.saveSession(this.token, await this.checkRights(this.token, restoreLimit));
    } catch (failure) {
      return !(failure instanceof AdminFailure && [401, 403].includes(failure.status ?? 0));
    }
    return true;
  }

  async signOut(): Promise<void> {
    this.turns.stop();
    this.token = '';
    this.canEnterAccounts = false;
    await attempt('admin session removal failed: ', () => this.removeStored());
  }

  /** So that the next start finds no administrator. */
  removeStored(): Promise<void> {
    return this.services.secureStore.remove(adminSessionKey);
  }

  /** Loads one page, counted from 1, of the users whose e-mail, name or system matches the text. */
  async findUsers(text: string, page: number): Promise<{ users: AdminUser[]; hasMore: boolean }> {
    this.checkSignedIn();
    const answer = await this.request('users/list', { params: { page: String(page), per_page: pageSize, text } });
    const pageCount = readJsonPath(['pagination', 'pages', 'quantity'], answer, 'number') ?? page;
    return {
      users: (readJsonPath(['users'], answer, 'list') ?? []).map(readAdminUser).filter((user) => user !== undefined),
      hasMore: page < pageCount,
    };
  }

  async confirmEmail(userId: number): Promise<void> {
    this.checkSignedIn();
    await this.request(`users/${userId}/confirm`, { method: 'PATCH', params: { confirm: true } });
  }

  /** Gets what `session.enter` needs to open a user's account. The token has been tried by then. */
  async admissionTo({ id, email }: Pick<AdminUser, 'id' | 'email'>): Promise<Entrance> {
    this.checkSignedIn();
    if (!this.canEnterAccounts) throw new AdminFailure('Нет права входа в аккаунты пользователей');
    const token = tokenIn(await this.request(`users/${id}/login`));
    await this.tryToken(token);
    this.checkSignedIn();
    return { cabinet: 'new', address: this.accountAddress, token, email, isVisit: true };
  }

  /** The user as whom the old cabinet's administrator sees the app, if any. */
  get visitedUser(): string | undefined {
    return this.visit?.userToken === this.services.access.token ? this.visit.name : undefined;
  }

  /** Shows the app to the old cabinet's administrator as this user sees it, until `useOwnToken`. */
  async useUserToken(userId: number, name = String(userId)): Promise<void> {
    const { access, oldCabinet } = this.services;
    const { ownToken } = this;
    const turn = this.turns.next();
    const params = { token: ownToken || null, id_user: userId };
    const answer = await oldCabinet.legacyRequest('qelvo4_users/get_token', { params, quiet: true, secret: true });
    // Another user has been chosen meanwhile.
    if (turn.isOver) throw new StaleAnswer();
    const userToken = readJsonPath(['user_token'], answer, 'text');
    if (!userToken) throw new FormatFailure('Missing user token');
    // Administrators who choose themselves visit nobody, and would have no other token to return to.
    if (userToken === ownToken) return this.useOwnToken();
    this.visit = { ownToken, userToken, name };
    access.switchTo({ token: userToken });
  }

  useOwnToken(): void {
    this.services.access.switchTo({ token: this.ownToken });
  }

  private get ownToken(): string {
    const { token } = this.services.access;
    return this.visit?.userToken === token ? this.visit.ownToken : token;
  }

  /** Whether the token may open users' accounts. Throws if it may not even list the users. */
  private async checkRights(token: string, timeout = requestLimit): Promise<boolean> {
    const answer = await this.request('admins/settings', { token, timeout });
    const rights = readJsonPath(['permissions', 'users'], answer, 'map');
    if (rights?.get !== true) throw new AdminFailure('Нет доступа к списку пользователей', 403);
    return rights.use === true;
  }

  private async saveSession(token: string, canEnterAccounts: boolean): Promise<void> {
    const storedSession = {
      authenticated: true,
      token,
      can_list_users: true,
      can_enter_accounts: canEnterAccounts,
      server_url: this.address,
      account_server_url: this.accountAddress,
    };
    await attempt('admin session save failed: ', () =>
      this.services.secureStore.write(adminSessionKey, JSON.stringify(storedSession)),
    );
    runInAction(() => {
      this.token = token;
      this.canEnterAccounts = canEnterAccounts;
    });
  }

  private async readStoredSession(): Promise<JsonMap | undefined> {
    const session = parseStored((await this.services.secureStore.read(adminSessionKey)) ?? 'null');
    const isSession = isJsonMap(session) && session.authenticated === true && typeof session.token === 'string';
    return isSession && session.token ? session : undefined;
  }

  private async tryToken(token: string): Promise<void> {
    const request = { method: 'GET', timeout: requestLimit, server: this.accountAddress, ...bearerOptions(token) };
    let answer: JsonMap;
    try {
      answer = await this.services.newCabinet.accountRequest('users/settings', request);
    } catch (failure) {
      if (failure instanceof FormatFailure) throw failure;
      throw new AdminFailure('Не удалось войти с временным токеном');
    }
    if (!isJsonMap(answer.user)) throw new AdminFailure('Некорректный ответ API аккаунта');
  }

  private checkSignedIn() {
    if (!this.isSignedIn) throw new AdminFailure('Войдите как Admin', 401);
  }

  private async request(path: string, options: AdminRequest = {}): Promise<JsonMap> {
    const { method = 'GET', params, timeout = requestLimit, token = this.token } = options;
    const request = { method, params, timeout, server: this.address, ...bearerOptions(token) };
    try {
      return await this.services.newCabinet.accountRequest(path, request);
    } catch (failure) {
      const status = readJsonPath(['http_status'], failureDetails(failure), 'integer');
      const isSessionRefused = status === 401 && token !== '' && options.token === undefined;
      // The session may have changed meanwhile.
      if (isSessionRefused && token === this.token) await this.endAllSessions();
      throw toAdminFailure(failure, status);
    }
  }
}

function toAdminFailure(failure: unknown, status: number | undefined): unknown {
  if (failure instanceof SessionFailure)
    return new AdminFailure('Неверный логин или пароль либо сессия Admin истекла', status);
  if (failure instanceof RightsFailure) return new AdminFailure('Недостаточно прав администратора', 403);
  if (!(failure instanceof AnswerFailure)) return failure;
  return new AdminFailure(status ? `Ошибка сервера Admin (${status})` : 'Сервер Admin отклонил запрос', status);
}

function adminAddress(server: string): string {
  try {
    return adminAddressFor(server);
  } catch (failure) {
    throw new AdminFailure((failure as Error).message);
  }
}

/** The addresses of a stored session, if its admin service belongs to its cabinet's address. */
function storedAddresses(storedSession: JsonMap): { admin: string; accounts: string } | undefined {
  const isOldForm = storedSession.server_url === undefined && storedSession.account_server_url === undefined;
  const accounts = isOldForm ? buildSettings.newCabinet.develop : storedSession.account_server_url;
  if (typeof accounts !== 'string' || originOf(accounts) !== accounts) return undefined;
  try {
    const admin = adminAddressFor(accounts);
    return isOldForm || storedSession.server_url === admin ? { admin, accounts } : undefined;
  } catch {
    return undefined;
  }
}

function tokenIn({ token }: JsonMap): string {
  if (typeof token !== 'string' || !token) throw new AdminFailure('Сервер Admin не вернул токен');
  return token;
}

/** Undefined without an id: nothing could be done with such a user. */
function readAdminUser(json: Json): AdminUser | undefined {
  const id = readJsonPath(['id'], json, 'integer');
  if (!isJsonMap(json) || id === undefined) return undefined;
  const text = (key: string) => readJsonPath([key], json, 'text') ?? '';
  return {
    id,
    email: text('email'),
    name: text('name'),
    systemCount: readJsonPath(['systems_count'], json, 'integer') ?? 0,
    created: readServerTime(json.created_at),
    lastActive: readServerTime(json.last_activity),
    isConfirmed: json.email_confirm === true,
    isPremium: json.is_premium === true,
    comment: text('description'),
    migration: text('ze2_migration'),
  };
}

/** Greater times are in milliseconds. */
const latestInSeconds = 100_000_000_000;

/** Seconds or milliseconds since 1970, or a text. */
function readServerTime(value: unknown): Date | undefined {
  if (typeof value === 'string') return readDateText(value);
  if (typeof value !== 'number') return undefined;
  const timestamp = Math.trunc(value);
  return new Date(Math.abs(timestamp) < latestInSeconds ? timestamp * 1000 : timestamp);
}
