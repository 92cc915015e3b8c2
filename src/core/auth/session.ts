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

/** The home shows what it can while a slow cloud is on its way. */
const checkLimit = 8_000;

export interface SessionServices {
  access: Access;
  settings: Settings;
  savedAccount: SavedAccount;
  lastBoard: Pick<LastBoard, 'clear'>;
  /** All that keeps something of the account on this phone, save the account itself and its access code. */
  belongings: readonly { clear(): Promise<unknown> }[];
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
  lock: AppLock;
  notices: Notices;
  /** The administrator's own sign-in, which outlives that of a user. */
  admin: Pick<AdminSession, 'isSignedIn' | 'visitedUser' | 'restore' | 'signOut' | 'onRefused'>;
}

/** Someone whom a cabinet has let in. */
export interface Entrance extends Connection {
  email: string;
  isAdmin?: boolean;
  /** A guest's account is not stored. */
  isDemo?: boolean;
  /** An administrator enters a user's account and will come back from it. */
  isVisit?: boolean;
  settings?: Partial<AppSettings>;
}

/** A stored account that can't go on by itself: the sign-in page takes it over. */
export interface Refusal {
  email: string;
  /** Missing when the user has been told already. */
  failure?: unknown;
}

/** Who is signed in, and the only way to change that. Changes run one after another. */
export class Session {
  /** "letIn" is still a start: the cabinet lets the stored account go on, which opens as soon as the app is ready. */
  private phase: 'starting' | 'letIn' | 'locked' | 'signedIn' | 'signedOut' | 'admin' = 'starting';
  account: { email: string; isAdmin: boolean; isDemo?: boolean } | undefined = undefined;
  /** Grows with every change of account; the home is made anew with it. */
  counter = 0;
  /** The cabinet no longer takes the token; the account itself stays known. */
  needsSignIn = false;
  refusal: Refusal | undefined = undefined;
  /** For a home that stands before the cloud has answered: ends when it may ask for more. */
  answered: Promise<unknown> | undefined;
  private readonly changes = new Queue();
  /** Ends the question whether a stored account still holds. */
  private check = new AbortController();
  private told: { settings: JsonMap; epoch: number } | undefined;

  constructor(private readonly services: SessionServices) {
    makeAutoObservable<Session, 'services' | 'changes' | 'check' | 'told'>(this, {
      account: observableRef,
      refusal: observableRef,
      answered: false,
      services: false,
      changes: false,
      check: false,
      told: false,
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

  /**
   * The start: finds whose account the phone has, and ends in one of the other states. The settings must be loaded. The
   * cloud is asked at once, but nothing comes of its answer before the app is `ready`. A home that knows what to show
   * opens then, whatever the cloud will say; `standing` ends once it is drawn.
   */
  restore(ready?: Promise<unknown>, standing?: Promise<unknown>): Promise<void> {
    const { signal } = (this.check = new AbortController());
    return this.changes.run(async () => {
      const { savedAccount, lock, admin } = this.services;
      await this.dropLeftoverServer();
      const [stored, adminHolds] = await Promise.all([savedAccount.load(), admin.restore(), lock.load()]);
      // The account was only visited, and isn't the phone's own.
      if (!adminHolds && stored) await this.forget();
      if (!adminHolds) await this.endAdmin();
      const account = adminHolds ? stored : undefined;
      if (account && !lock.isOn) return this.goOn(account, signal, ready, standing);
      await ready;
      this.connect();
      this.become(account ? 'locked' : this.outside);
    });
  }

  /** After the right code or biometrics. Behind the lock nothing has been asked of the cloud. */
  unlock(): Promise<void> {
    const { signal } = (this.check = new AbortController());
    return this.changes.run(async () => {
      const account = await this.services.savedAccount.load();
      if (account) await this.goOn(account, signal);
      else this.become(this.outside);
    });
  }

  /** Puts the stored account in force and asks its cabinet whether it still holds. */
  private async goOn(
    { email, isAdmin, token }: StoredAccount,
    signal: AbortSignal,
    ready?: Promise<unknown>,
    standing?: Promise<unknown>,
  ): Promise<void> {
    runInAction(() => (this.account = { email, isAdmin }));
    this.connect(token);
    const asked = token ? this.ask(signal).catch((failure: unknown) => failure) : undefined;
    if (token && standing) {
      this.answered = Promise.all([asked, standing]);
      await ready;
      if (!signal.aborted) this.become('signedIn');
    }
    const failure = await asked;
    if (token && !failure && this.phase === 'starting') this.become('letIn');
    await ready;
    // A sign-out is waiting, and will end this account.
    if (signal.aborted) return this.phase === 'signedIn' ? undefined : this.become(this.outside);
    if (!token || isRefusal(failure)) return this.refuse({ email, failure });
    // An app that was put away has asked nothing, or not heard the answer.
    if (failure && !(failure instanceof NoAnswer && failure.whenActive)) {
      const details = failure instanceof Error ? failure.message : '';
      this.services.notices.show({ title: translate('Server connection error'), details, tone: 'error' }, 6);
    }
    this.become('signedIn');
  }

  private async ask(signal: AbortSignal): Promise<void> {
    const { access, newCabinet, oldCabinet } = this.services;
    const answer =
      access.cabinet === 'new'
        ? await newCabinet.accountRequest('users/settings', { method: 'GET', quiet: true, signal, timeout: checkLimit })
        : await oldCabinet.legacyRequest('user/info_about_systems', { quiet: true, signal, timeout: checkLimit });
    if (answer.success === false) throw new ServerFailure(answer);
    if (answer.mail === true) throw new ConfirmationPending(answer);
    if (access.cabinet === 'new') this.told = { settings: answer, epoch: access.epoch };
  }

  private async refuse(refusal: Refusal): Promise<void> {
    const { admin, lastBoard } = this.services;
    // The visited account is the administrator's no more.
    if (admin.isSignedIn) await this.forget();
    runInAction(() => {
      this.connect();
      if (!admin.isSignedIn) this.refusal = refusal;
      // Nothing of a home that stands already stays open, nor what has already been refused there.
      if (this.state === 'signedIn') this.counter++;
      this.needsSignIn = false;
      this.become(this.outside);
    });
    await lastBoard.clear();
  }

  /** Stores who has been let in and talks to that cabinet from now on. The home waits for `open`. */
  enter({ email, isAdmin = false, isDemo = false, isVisit, settings, ...connection }: Entrance): Promise<void> {
    const { cabinet, address, token } = connection;
    return this.changes.run(async () => {
      const { services } = this;
      if (!isVisit) await this.endAdmin();
      await services.lastBoard.clear();
      // Whoever only had to sign in again finds it as it was. Beside a guest the stored account stays, and so its code.
      if (isDemo) await this.clearBelongings();
      else if (!this.isAccount(email)) await this.clearAccount();
      await services.settings.change({ ...settings, cabinet, serverUrl: address, localSystemUrl: undefined });
      if (!isDemo) await services.savedAccount.save({ email, isAdmin, rememberMe: false, token });
      runInAction(() => {
        this.account = { email, isAdmin, isDemo };
        this.refusal = undefined;
        services.access.switchTo(connection);
      });
    });
  }

  /** Whether the account that is known here has this address, however it is written. */
  isAccount(email: string): boolean {
    return normaliseLogin(email) === (this.account && normaliseLogin(this.account.email));
  }

  /** What the app shows is the phone's own user's: no guest's, and of nobody whom an administrator visits. */
  get isOwn(): boolean {
    const { admin } = this.services;
    return !this.isDemo && !admin.isSignedIn && admin.visitedUser === undefined;
  }

  /** The account's settings, if the cabinet has just told them with its check: nobody need ask again. */
  takeAccountSettings(): JsonMap | undefined {
    const { told } = this;
    this.told = undefined;
    return told?.epoch === this.services.access.epoch ? told.settings : undefined;
  }

  /** Shows the home of whoever has entered. */
  open(): void {
    this.counter++;
    this.phase = 'signedIn';
  }

  /** The account has another e-mail address from now on. */
  rename(email: string): Promise<void> {
    return this.changes.run(async () => {
      await this.services.savedAccount.rename(email);
      runInAction(() => this.account && (this.account = { ...this.account, email }));
    });
  }

  /** Works without a network: the sign-in form stands before any server has answered. */
  signOut(why: 'user' | 'link' | 'moved' | 'endedByServer' | 'adminRefused'): Promise<void> {
    this.check.abort();
    return this.changes.run(async () => {
      const goesBack = why === 'user' && this.state !== 'admin';
      // The session of a guest, or of a visit, may be others' too.
      const endsThere = why === 'user' && this.isOwn;
      const left = await this.forget(
        goesBack ? { cabinet: 'old', serverUrl: buildSettings.oldCabinet.production } : undefined,
      );
      // When the server ends a visit, the administrator's own sign-in stays.
      if (why !== 'endedByServer') await this.endAdmin();
      runInAction(() => {
        // Whoever turns back before the home has opened stays on the same sign-in page.
        if (this.state !== 'signedOut' || why === 'link') this.counter++;
        this.connect();
        this.phase = this.outside;
      });
      this.tellCloud(left, endsThere);
    });
  }

  /** The administrator's console for the accounts of a server, after a sign-in there or a visit to an account. */
  openConsole(address: string): Promise<void> {
    this.check.abort();
    return this.changes.run(async () => {
      const left = await this.forget({ cabinet: 'new', serverUrl: address });
      runInAction(() => {
        this.counter++;
        this.connect();
        this.phase = 'admin';
      });
      this.tellCloud(left);
    });
  }

  /** The server that the sign-in page talks to. */
  async useServer(cabinet: 'old' | 'new', address: string, more?: Partial<AppSettings>): Promise<void> {
    this.services.access.switchTo({ cabinet, address });
    await this.services.settings.change({ ...more, cabinet, serverUrl: address, localSystemUrl: undefined });
  }

  /** The cabinet refuses the token. The user signs in again over what is on screen. */
  tokenRefused(): void {
    const isIn = this.state === 'signedIn' || this.isLetIn;
    if (isIn && this.services.access.token) this.needsSignIn = true;
  }

  /** Leads from there to the sign-in form; the stored account stays. A visit only ends. */
  signInAgain(): void {
    if (this.services.admin.isSignedIn) return void this.signOut('endedByServer');
    this.check.abort();
    void this.refuse({ email: this.account?.email ?? '' });
  }

  /** Where whoever isn't signed in belongs. */
  private get outside(): 'admin' | 'signedOut' {
    return this.services.admin.isSignedIn ? 'admin' : 'signedOut';
  }

  private become(phase: Session['phase']) {
    this.phase = phase;
  }

  /** Talks to the cabinet that the settings ask for. */
  connect(token = ''): void {
    const { access, settings } = this.services;
    access.switchTo({ ...connectionOf(settings.current), token });
  }

  /** Leaves nothing of the account behind. Gives what was in force; whoever calls connects anew. */
  private async forget(changes: Partial<AppSettings> = {}): Promise<Connection> {
    const { access, settings } = this.services;
    const { cabinet, address, token } = access;
    runInAction(() => {
      // The home still stands: in another cabinet it would begin to ask.
      access.switchTo({ token: '' });
      this.needsSignIn = false;
      this.refusal = undefined;
    });
    const ownToken = await this.clearAccount();
    await settings.change({ ...changes, localSystemUrl: undefined });
    runInAction(() => (this.account = undefined));
    // Behind the lock, and while an administrator is somebody else, the phone's own is not in force.
    return { cabinet, address, token: ownToken ?? token };
  }

  /** The account goes first and the code last: an app that is killed in between never starts without its lock. */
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

  /** In the background and with what was in force before: the answer changes nothing. */
  private tellCloud(left: Connection, endsSession = false) {
    if (left.token)
      void attempt('cloud not told of the sign-out: ', async () =>
        (await import('./farewell')).sayFarewell(this.services, left, endsSession),
      );
  }

  private async endAdmin() {
    await attempt('admin sign-out failed: ', () => this.services.admin.signOut());
  }

  /** Old versions could run a server of their own on the phone; it is gone, and with it the account there. */
  private async dropLeftoverServer(): Promise<void> {
    const { settings } = this.services;
    const { localSystemUrl, serverUrl = '' } = settings.current;
    const address = localSystemUrl || serverUrl;
    const url = parseUrl(address);
    if (!url || url.port !== '47833' || !['127.0.0.1', 'localhost', '[::1]'].includes(url.hostname)) return;
    const { cloudServerUrl } = settings.current;
    await this.forget({ cabinet: 'new', serverUrl: newCabinetAddress({ serverUrl, cloudServerUrl }) });
  }
}

/** The cabinet that the settings ask for. */
function connectionOf(settings: AppSettings): Omit<Connection, 'token'> {
  if (settings.localSystemUrl) return { cabinet: 'new', address: settings.localSystemUrl };
  const { cabinet } = settings;
  return { cabinet, address: cabinet === 'new' ? newCabinetAddress(settings) : oldCabinetAddress(settings) };
}
