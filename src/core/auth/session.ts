import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import type { Access, Connection } from '../api/access';
import { ConfirmationPending, ConnectionFailure, ServerFailure, TimeoutFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { newCabinetAddress, oldCabinetAddress } from '../api/servers';
import { logLine } from '../log/logLine';
import type { Notices } from '../notices';
import type { AppSettings, Settings } from '../settings/appSettings';
import type { SavedAccount } from '../settings/savedAccount';
import { translate } from '../texts/translate';
import { Turns } from '../turns';
import type { AppLock } from './appLock';

export interface SessionServices {
  access: Access;
  settings: Settings;
  savedAccount: SavedAccount;
  newCabinet: NewCabinetClient;
  oldCabinet: OldCabinetClient;
  lock: AppLock;
  notices: Notices;
  /** The administrator's own sign-in, which outlives that of a user. */
  admin: { readonly isSignedIn: boolean; signOut(): Promise<void> };
}

/** Someone whom a cabinet has let in. */
export interface Entrance extends Connection {
  email: string;
  isAdmin: boolean;
  isDemo?: boolean;
  settings?: Partial<AppSettings>;
}

/** A stored account that can't go on by itself: the sign-in page takes it over. */
export interface Refusal {
  email: string;
  failure: unknown;
}

/** Who is signed in, and the only way to change that. */
export class Session {
  state: 'starting' | 'signedOut' | 'locked' | 'signedIn' | 'admin' = 'starting';
  account: { email: string; isAdmin: boolean } | undefined = undefined;
  isDemo = false;
  /** Grows with every change of account; the home is made anew with it. */
  counter = 0;
  /** The cabinet no longer takes the token; the account itself stays known. */
  needsSignIn = false;
  refusal: Refusal | undefined = undefined;
  private readonly turns = new Turns();

  constructor(private readonly services: SessionServices) {
    makeAutoObservable<Session, 'services' | 'turns'>(this, {
      account: observableRef,
      refusal: observableRef,
      services: false,
      turns: false,
    });
  }

  /** The start's one call; it ends in one of the other states. */
  async restore(): Promise<void> {
    const { savedAccount, lock, admin } = this.services;
    await this.dropLeftoverServer();
    const [account] = await Promise.all([savedAccount.load(), lock.load()]);
    if (!account) return this.become(admin.isSignedIn ? 'admin' : 'signedOut');
    runInAction(() => (this.account = { email: account.email, isAdmin: account.isAdmin }));
    if (lock.isOn) return this.become('locked');
    await this.goOn(account.token);
  }

  /** After the right code or biometrics. Behind the lock nothing has been asked of the cloud. */
  async unlock(): Promise<void> {
    const account = await this.services.savedAccount.load();
    await this.goOn(account?.token);
  }

  /** Stores who has been let in and talks to that cabinet from now on. The home waits for `open`. */
  async enter({ email, isAdmin, isDemo = false, settings, ...connection }: Entrance): Promise<void> {
    const { cabinet, address, token } = connection;
    await this.services.settings.change({ ...settings, cabinet, serverUrl: address, localSystemUrl: undefined });
    if (!isDemo) await this.services.savedAccount.save({ email, isAdmin, rememberMe: false, token });
    runInAction(() => {
      this.account = { email, isAdmin };
      this.isDemo = isDemo;
      this.refusal = undefined;
      this.needsSignIn = false;
      this.services.access.switchTo(connection);
    });
  }

  open(): void {
    this.counter++;
    this.state = 'signedIn';
  }

  /** Works without a network: the sign-in form stands before any server has answered. */
  async signOut(why: 'user' | 'link' | 'moved' | 'endedByServer'): Promise<void> {
    const { access, settings, savedAccount, lock, admin } = this.services;
    const left = { cabinet: access.cabinet, address: access.address, token: access.token };
    const isAdminsVisit = why === 'endedByServer' && admin.isSignedIn;
    this.turns.stop();
    const changes: Partial<AppSettings> = { localSystemUrl: undefined };
    if (why === 'user') Object.assign(changes, { cabinet: 'old', serverUrl: buildSettings.oldCabinet.production });
    access.switchTo({ ...connectionOf({ ...settings.current, ...changes }), token: '' });
    // The account goes first and the code last: an app that is killed in between never starts without its lock.
    await savedAccount.clear();
    await lock.clear().catch((error) => logLine(`access code removal failed: ${error}`));
    await settings.change(changes);
    if (!isAdminsVisit) await admin.signOut();
    runInAction(() => {
      this.account = undefined;
      this.isDemo = false;
      this.needsSignIn = false;
      this.counter++;
      this.state = isAdminsVisit ? 'admin' : 'signedOut';
    });
    this.endPushes(left);
  }

  /** The cabinet refuses the token. The user signs in again over what is on screen. */
  tokenRefused(): void {
    if (this.state === 'signedIn') this.needsSignIn = true;
  }

  /** Leads from there to the sign-in form; the stored account stays. */
  signInAgain(): void {
    const { account } = this;
    if (account) this.refusal = { email: account.email, failure: undefined };
    this.services.access.switchTo({ token: '' });
    this.needsSignIn = false;
    this.state = 'signedOut';
  }

  /** Puts the stored account in force and asks its cabinet whether it still holds. */
  private async goOn(token: string | undefined): Promise<void> {
    const { access, settings, notices } = this.services;
    const turn = this.turns.next();
    const email = this.account?.email ?? '';
    if (!token) return this.refuse({ email, failure: undefined });
    access.switchTo({ ...connectionOf(settings.current), token });
    try {
      await this.ask();
    } catch (failure) {
      if (turn.isOver) return;
      if (!(failure instanceof ConnectionFailure || failure instanceof TimeoutFailure))
        return this.refuse({ email, failure });
      notices.show(
        { title: translate('Server connection error'), details: failure.message, tone: 'error' },
        6,
      );
    }
    if (turn.isOver) return;
    this.open();
  }

  private async ask(): Promise<void> {
    const { access, newCabinet, oldCabinet } = this.services;
    const answer =
      access.cabinet === 'new'
        ? await newCabinet.accountRequest('users/settings', { method: 'GET', quiet: true })
        : await oldCabinet.legacyRequest('user/info_about_systems', { quiet: true });
    if (answer.success === false) throw new ServerFailure(answer);
    if (answer.mail === true) throw new ConfirmationPending(answer);
  }

  private refuse(refusal: Refusal) {
    this.services.access.switchTo({ token: '' });
    this.refusal = refusal;
    this.become(this.services.admin.isSignedIn ? 'admin' : 'signedOut');
  }

  private become(state: Session['state']) {
    this.state = state;
  }

  /** Old versions could run a server of their own on the phone; it is gone, and with it the account there. */
  private async dropLeftoverServer(): Promise<void> {
    const { settings, savedAccount, lock } = this.services;
    const { localSystemUrl, serverUrl = '' } = settings.current;
    const address = localSystemUrl || serverUrl;
    const url = URL.canParse(address) ? new URL(address) : undefined;
    if (!url || url.port !== '47833' || !['127.0.0.1', 'localhost', '[::1]'].includes(url.hostname)) return;
    await savedAccount.clear();
    await lock.clear();
    await settings.change({
      localSystemUrl: undefined,
      serverUrl: newCabinetAddress(settings.current),
      cabinet: 'new',
    });
  }

  /** In the background and with what was in force before: the answer changes nothing. */
  private endPushes({ cabinet, address, token }: Connection) {
    const { settings, oldCabinet } = this.services;
    const player = settings.current.pushPlayerId;
    if (cabinet !== 'old' || !token || !player) return;
    const params = { token, player_id: player };
    oldCabinet
      .legacyRequest('user/delete_push_settings', { params, server: address, anonymous: true, quiet: true })
      .catch((error) => logLine(`push subscription not ended: ${error}`));
  }
}

/** The cabinet that the settings ask for. */
function connectionOf(settings: AppSettings): Omit<Connection, 'token'> {
  if (settings.localSystemUrl) return { cabinet: 'new', address: settings.localSystemUrl };
  const { cabinet } = settings;
  return { cabinet, address: cabinet === 'new' ? newCabinetAddress(settings) : oldCabinetAddress(settings) };
}
