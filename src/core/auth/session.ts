import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import { parseUrl } from '../../platform/parseUrl';
import type { Access, Connection } from '../api/access';
import { ConfirmationPending, isRefusal, ServerFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { newCabinetAddress, oldCabinetAddress } from '../api/servers';
import type { JsonMap } from '../json/json';
import { NoAnswer } from '../loading';
import type { Notices } from '../notices';
import { type AppSettings, normaliseLogin, type Settings } from '../settings/appSettings';
import type { LastBoard } from '../settings/lastBoard';
import type { SavedAccount, StoredAccount } from '../settings/savedAccount';
import { attempt, Queue } from '../settings/storing';
import { translate } from '../texts/translate';
import type { AdminSession } from './admin';
import type { AppLock } from './appLock';

/** The time limits for checking the account. After them, the home opens without the cloud's answer. */
const settingsLimit = 5_000;
const oldCheckLimit = 8_000;
const phoneServerPort = '47833';

export interface SessionServices {
  access: Access;
  settings: Settings;
  savedAccount: SavedAccount;
  lastBoard: Pick<LastBoard, 'clear' | 'outline'>;
  /** The stores with data of the account on this phone, except for the account itself and its access code. */
  belongings: readonly { clear(): Promise<unknown> }[];
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
  lock: AppLock;
  notices: Notices;
  /** The administrator's own sign-in, which outlives that of a user. */
  admin: Pick<AdminSession, 'isSignedIn' | 'visitedUser' | 'useOwnToken' | 'restore' | 'signOut' | 'onRefused'>;
  /** Called when the stored account has to sign in again, with the cloud's refusal unless the user has seen it. */
  accountRefused(email: string, failure?: unknown): void;
}

/** An accepted sign-in. */
export interface Entrance extends Connection {
  email: string;
  isAdmin?: boolean;
  /** A guest's account is not stored. */
  isDemo?: boolean;
  /** An administrator visits a user's account, and will come back. */
  isVisit?: boolean;
  settings?: Partial<AppSettings>;
}

/** Who is signed in, and the only way to change that. Changes run one after another. */
export class Session {
  /** "letIn" belongs to the start: the cabinet has accepted the stored account, which opens once the app is ready. */
  private phase: 'starting' | 'letIn' | 'locked' | 'signedIn' | 'signedOut' | 'admin' = 'starting';
  account: { email: string; isAdmin: boolean; isDemo?: boolean } | undefined = undefined;
  /** Grows with every change of account, which recreates the home. */
  counter = 0;
  /** Whether the cabinet no longer accepts the token. The account stays stored. */
  needsSignIn = false;
  /** Set if the home opens before the cloud has answered; resolves when it may send requests. */
  accountChecked: Promise<unknown> | undefined;
  private readonly changes = new Queue();
  /** Aborts the check of a stored account. */
  private accountCheck = new AbortController();
  private checkedSettings: { settings: JsonMap; epoch: number } | undefined;

  constructor(private readonly services: SessionServices) {
    makeAutoObservable<Session, 'services' | 'changes' | 'accountCheck' | 'checkedSettings'>(this, {
      account: observableRef,
      accountChecked: false,
      services: false,
      changes: false,
      accountCheck: false,
      checkedSettings: false,
      takeAccountSettings: false,
    });
    services.admin.onRefused(() => this.signOut('adminRefused'));
  }

  get state() {
    return this.phase === 'letIn' ? 'starting' : this.phase;
  }

  get isLetIn(): boolean {
    return this.phase === 'letIn';
  }

  get isDemo(): boolean {
    return this.account?.isDemo ?? false;
  }

  /** Whether the current account has this e-mail address, in any letter case. */
  isAccount(email: string): boolean {
    return normaliseLogin(email) === (this.account && normaliseLogin(this.account.email));
  }

  /** Whether the account is the phone's own user's, and neither a guest's nor one that an administrator visits. */
  get isOwn(): boolean {
    const { admin } = this.services;
    return !this.isDemo && !admin.isSignedIn && admin.visitedUser === undefined;
  }

  /**
   * Starts with the phone's stored account, if any. The settings must be loaded. The cloud is asked at once, but its
   * answer has no effect before the app is ready. A home that can be shown without the cloud opens then, whatever the
   * answer will be; `homeDrawn` resolves once it is drawn.
   */
  restore(appReady?: Promise<unknown>, homeDrawn?: Promise<unknown>): Promise<void> {
    const { signal } = (this.accountCheck = new AbortController());
    return this.changes.run(async () => {
      const { savedAccount, lock, admin } = this.services;
      await this.dropLeftoverServer();
      const [storedAccount, isAdminValid] = await Promise.all([savedAccount.load(), admin.restore(), lock.load()]);
      if (!isAdminValid) {
        // Only visited by the administrator; not the phone's own account.
        if (storedAccount) await this.removeAccount();
        await this.endAdmin();
      }
      const account = isAdminValid ? storedAccount : undefined;
      if (account && !lock.isOn) return this.continueWith(account, signal, appReady, homeDrawn);
      await appReady;
      this.connect();
      this.setPhase(account ? 'locked' : this.signedOutPhase);
    });
  }

  /** Goes on after the right code or biometrics. While locked, the app has sent no requests for the account. */
  unlock(): Promise<void> {
    const { signal } = (this.accountCheck = new AbortController());
    return this.changes.run(async () => {
      const { savedAccount, lastBoard } = this.services;
      const account = await savedAccount.load();
      // As at a start without a lock, a known home doesn't wait for the cloud.
      if (account) await this.continueWith(account, signal, undefined, lastBoard.outline && Promise.resolve());
      else this.setPhase(this.signedOutPhase);
    });
  }

  /** Connects with the stored account, and checks it with its cabinet. */
  private async continueWith(
    { email, isAdmin, token }: StoredAccount,
    signal: AbortSignal,
    appReady?: Promise<unknown>,
    homeDrawn?: Promise<unknown>,
  ): Promise<void> {
    runInAction(() => (this.account = { email, isAdmin }));
    this.connect(token);
    if (!token) {
      await appReady;
      return this.requireSignIn(email);
    }
    const checkResult = this.checkAccount(signal).catch((failure: unknown) => failure);
    if (homeDrawn) {
      this.accountChecked = Promise.all([checkResult, homeDrawn]);
      await appReady;
      if (!signal.aborted) this.setPhase('signedIn');
    }
    const failure = await checkResult;
    if (!failure && this.phase === 'starting') this.setPhase('letIn');
    await appReady;
    if (signal.aborted) {
      // A sign-out is waiting, and will end this account.
      if (this.phase !== 'signedIn') this.setPhase(this.signedOutPhase);
    } else if (isRefusal(failure)) await this.requireSignIn(email, failure);
    else {
      if (failure) this.showCheckFailure(failure);
      this.setPhase('signedIn');
    }
  }

  private showCheckFailure(failure: unknown) {
    // In the background the check wasn't sent, or its answer was lost.
    if (failure instanceof NoAnswer && failure.whenActive) return;
    const details = failure instanceof Error ? failure.message : '';
    this.services.notices.show({ title: translate('Server connection error'), details, tone: 'error' }, 6);
  }

  private async checkAccount(signal: AbortSignal): Promise<void> {
    const { access, newCabinet, oldCabinet } = this.services;
    const answer =
      access.cabinet === 'new'
        ? await newCabinet.accountRequest('users/settings', {
            method: 'GET',
            quiet: true,
            signal,
            timeout: settingsLimit,
          })
        : await oldCabinet.legacyRequest('user/info_about_systems', { quiet: true, signal, timeout: oldCheckLimit });
    if (answer.success === false) throw new ServerFailure(answer);
    if (answer.mail === true) throw new ConfirmationPending(answer);
    if (access.cabinet === 'new') this.checkedSettings = { settings: answer, epoch: access.epoch };
  }

  private async requireSignIn(email: string, failure?: unknown): Promise<void> {
    const { admin, lastBoard } = this.services;
    // The administrator may not visit this account any longer.
    if (admin.isSignedIn) await this.removeAccount();
    runInAction(() => {
      this.connect();
      if (!admin.isSignedIn) this.services.accountRefused(email, failure);
      // Closes the home if it is open already, and the request to sign in again that it may show.
      if (this.state === 'signedIn') this.counter++;
      this.needsSignIn = false;
      this.setPhase(this.signedOutPhase);
    });
    await lastBoard.clear();
  }

  /** Stores the account that was let in, and connects to its cabinet. The home waits for `open`. */
  enter({ email, isAdmin = false, isDemo = false, isVisit, settings, ...connection }: Entrance): Promise<void> {
    const { cabinet, address, token } = connection;
    return this.changes.run(async () => {
      const { services } = this;
      if (!isVisit) await this.endAdmin();
      await services.lastBoard.clear();
      // A user who only signs in again keeps the rest. A guest leaves the stored account in place, and so its code.
      if (isDemo) await this.clearBelongings();
      else if (!this.isAccount(email)) await this.clearAccount();
      await services.settings.change({ ...settings, cabinet, serverUrl: address, localSystemUrl: undefined });
      if (!isDemo) await services.savedAccount.save({ email, isAdmin, rememberMe: isVisit ? undefined : 0, token });
      runInAction(() => {
        this.account = { email, isAdmin, isDemo };
        services.access.switchTo(connection);
      });
    });
  }

  /** The account's settings, once, if the check has just loaded them. This saves a request. */
  takeAccountSettings(): JsonMap | undefined {
    const { checkedSettings } = this;
    this.checkedSettings = undefined;
    return checkedSettings?.epoch === this.services.access.epoch ? checkedSettings.settings : undefined;
  }

  /** Opens the home of the account that has entered. */
  open(): void {
    this.counter++;
    this.phase = 'signedIn';
  }

  /** Changes the stored e-mail address of the account. */
  rename(email: string): Promise<void> {
    return this.changes.run(async () => {
      await this.services.savedAccount.rename(email);
      runInAction(() => this.account && (this.account = { ...this.account, email }));
    });
  }

  /** Needs no network: the sign-in form appears before any server has answered. */
  signOut(why: 'user' | 'link' | 'moved' | 'endedByServer' | 'adminRefused'): Promise<void> {
    this.accountCheck.abort();
    return this.changes.run(async () => {
      if (why === 'endedByServer' && (await this.isReplaced())) return;
      const resetsServer = why === 'user' && this.state !== 'admin';
      // Others may use the session of a guest, or of a visited account.
      const endsCloudSession = why === 'user' && this.isOwn;
      const oldConnection = await this.removeAccount(
        resetsServer ? { cabinet: 'old', serverUrl: buildSettings.oldCabinet.production } : undefined,
      );
      // When the server ends a visit, the administrator's own sign-in stays.
      if (why !== 'endedByServer') await this.endAdmin();
      runInAction(() => {
        // A user who goes back before the home has opened stays on the same sign-in page.
        if (this.state !== 'signedOut' || why === 'link') this.counter++;
        this.connect();
        this.phase = this.signedOutPhase;
      });
      this.reportSignOut(oldConnection, endsCloudSession);
    });
  }

  /** Opens the administrator's console for a server's accounts, after a sign-in there or a visit to an account. */
  openConsole(address: string): Promise<void> {
    this.accountCheck.abort();
    return this.changes.run(async () => {
      const oldConnection = await this.removeAccount({ cabinet: 'new', serverUrl: address });
      runInAction(() => {
        this.counter++;
        this.connect();
        this.phase = 'admin';
      });
      this.reportSignOut(oldConnection);
    });
  }

  /** Sets the server that the sign-in page talks to. */
  async useServer(cabinet: 'old' | 'new', address: string, otherChanges?: Partial<AppSettings>): Promise<void> {
    this.services.access.switchTo({ cabinet, address });
    await this.services.settings.change({ ...otherChanges, cabinet, serverUrl: address, localSystemUrl: undefined });
  }

  /** Connects to the cabinet that the settings name. */
  connect(token = ''): void {
    const { access, settings } = this.services;
    access.switchTo({ ...connectionOf(settings.current), token });
  }

  /** The cabinet refuses the token. The user is asked to sign in again, over the current page. */
  tokenRefused(): void {
    const isIn = this.state === 'signedIn' || this.isLetIn;
    if (isIn && this.services.access.token) this.needsSignIn = true;
  }

  /** Opens the sign-in form once the user agrees; the stored account stays. A visit only ends. */
  signInAgain(): void {
    const { admin } = this.services;
    if (admin.isSignedIn) return void this.signOut('endedByServer');
    if (admin.visitedUser !== undefined) {
      admin.useOwnToken();
      this.needsSignIn = false;
      return this.open();
    }
    this.accountCheck.abort();
    void this.requireSignIn(this.account?.email ?? '');
  }

  /** Whether another window of the browser has signed in since. This one then reloads, and must keep the new account. */
  private async isReplaced(): Promise<boolean> {
    const { savedAccount, access } = this.services;
    const storedToken = this.isOwn && (await savedAccount.load())?.token;
    return Boolean(storedToken) && storedToken !== access.token;
  }

  /** The state when no user is signed in. */
  private get signedOutPhase(): 'admin' | 'signedOut' {
    return this.services.admin.isSignedIn ? 'admin' : 'signedOut';
  }

  private setPhase(phase: Session['phase']) {
    this.phase = phase;
  }

  /** Removes the account from the phone. Returns the previous connection; the caller has to connect anew. */
  private async removeAccount(changes: Partial<AppSettings> = {}): Promise<Connection> {
    const { access, settings } = this.services;
    const { cabinet, address, token } = access;
    runInAction(() => {
      // The home is still open, and would send requests to another cabinet.
      access.switchTo({ token: '' });
      this.needsSignIn = false;
    });
    const ownToken = await this.clearAccount();
    await settings.change({ ...changes, localSystemUrl: undefined });
    runInAction(() => (this.account = undefined));
    // While the app is locked, or an administrator acts as a user, the current token isn't the stored one.
    return { cabinet, address, token: ownToken ?? token };
  }

  /** Removes the account first and the code last: an app that is killed in between never starts without its lock. */
  private async clearAccount(): Promise<string | undefined> {
    const { savedAccount, lock } = this.services;
    const token = await savedAccount.clear();
    await this.clearBelongings();
    await lock.clear();
    return token;
  }

  private async clearBelongings(): Promise<void> {
    const { belongings } = this.services;
    await Promise.all(belongings.map((one) => attempt('not cleared: ', () => one.clear())));
  }

  /** Reports the sign-out in the background, with the previous connection. */
  private reportSignOut(oldConnection: Connection, endsSession = false) {
    if (oldConnection.token)
      void attempt('cloud not told of the sign-out: ', async () =>
        (await import('./signOutReport')).reportSignOut(this.services, oldConnection, endsSession),
      );
  }

  private async endAdmin() {
    await attempt('admin sign-out failed: ', () => this.services.admin.signOut());
  }

  /** Drops an account on the server that old versions could run on the phone itself; that server no longer exists. */
  private async dropLeftoverServer(): Promise<void> {
    const { settings } = this.services;
    const { localSystemUrl, serverUrl = '' } = settings.current;
    const address = localSystemUrl || serverUrl;
    const url = parseUrl(address);
    const isLeftover = url?.port === phoneServerPort && ['127.0.0.1', 'localhost', '[::1]'].includes(url.hostname);
    if (!isLeftover) return;
    const { cloudServerUrl } = settings.current;
    await this.removeAccount({ cabinet: 'new', serverUrl: newCabinetAddress({ serverUrl, cloudServerUrl }) });
  }
}

/** The cabinet and address that the settings name. */
function connectionOf(settings: AppSettings): Omit<Connection, 'token'> {
  if (settings.localSystemUrl) return { cabinet: 'new', address: settings.localSystemUrl };
  const { cabinet } = settings;
  return { cabinet, address: cabinet === 'new' ? newCabinetAddress(settings) : oldCabinetAddress(settings) };
}
