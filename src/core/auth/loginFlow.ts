import { makeAutoObservable, observableRef, reaction, runInAction, when } from 'mobx';
import { buildSettings } from '../../platform/buildSettings';
import { isSecureAddress } from '../../platform/http';
import type { Access } from '../api/access';
import {
  AccountMovedFailure,
  apiErrorCode,
  ConfirmationPending,
  ConnectionFailure,
  failureCode,
  failureDetails,
  isRefusal,
  rethrowAsDoubt,
  SessionFailure,
} from '../api/errors';
import { errorTitle, failureText } from '../api/errorTexts';
import { newCabinetAddress, newCabinetList, oldCabinetAddress, originOf } from '../api/servers';
import type { JsonMap } from '../json/json';
import { isBrokenOff, retryInForeground } from '../loading';
import type { Notices } from '../notices';
import { normaliseLogin, type AppSettings, type Settings } from '../settings/appSettings';
import { translate } from '../texts/translate';
import { type Turn, Turns } from '../turns';
import { adminFailureText } from './admin';
import { type Credentials, rethrowAsPasswordDoubt } from './credentials';
import {
  failureMessage,
  linkFailureMessage,
  type LoginMessage,
  unknownEmailMessage,
  UnsureRefusal,
} from './loginMessage';
import type { ServerMessages } from './messages';
import { movedMessage, newAddressIn, offeredAddressIn, stillInOldMessage, welcomeMessage } from './movedAccount';
import type { Session } from './session';
import type { Admission, SignInCalls } from './signInCalls';

export type LoginForm = 'login' | 'registration' | 'recovery' | 'newPassword';

/** What a dialog over the form says, once. */
export type LoginNotice =
  | 'registrationEmailSent'
  | 'recoveryEmailSent'
  | 'passwordChanged'
  | 'accountActivated'
  | 'emailUnconfirmed';

/** A link from an e-mail of the cloud. */
export interface AccountLink {
  kind: 'confirm' | 'reset';
  code: string;
  address?: string;
}

export interface LoginServices {
  access: Access;
  settings: Settings;
  session: Session;
  calls: SignInCalls;
  messages: ServerMessages;
  notices: Pick<Notices, 'show'>;
  admin: { signIn(credentials: Credentials, server: string): Promise<void> };
}

/** How a request changes the sign-in page. The phase becomes idle unless given. */
type Outcome = Partial<Pick<LoginFlow, 'phase' | 'form' | 'link' | 'message' | 'notice'>>;

const stillInOldCabinet = 3013;
const existsInOldCabinet = 3014;
const tapsForDeveloperOptions = 10;

/**
 * All ways to sign in, and what the sign-in page shows of them. One runs at a time, until an accepted link or a move to
 * the new cabinet replaces it.
 */
export class LoginFlow {
  form: LoginForm = 'login';
  /** The code that allows a new password, and its server; for the form "newPassword". */
  link: { code: string; address: string } | undefined = undefined;
  /** "entered" waits for the user to choose an access code; then the home opens. */
  phase: 'idle' | 'loading' | 'entered' = 'idle';
  message: LoginMessage | undefined = undefined;
  notice: LoginNotice | undefined = undefined;
  /** The typed texts, which all forms share. */
  readonly fields = { email: '', password: '', passwordAgain: '' };
  acceptsRules = true;
  private logoTaps = 0;
  private lastConfirmation = '';
  /** The account that has probably moved. A sign-in to the new cabinet confirms it. */
  private movedLogin = '';
  private readonly turns = new Turns();

  constructor(private readonly services: LoginServices) {
    makeAutoObservable<LoginFlow, 'services' | 'lastConfirmation' | 'movedLogin' | 'turns' | 'run'>(this, {
      message: observableRef,
      services: false,
      lastConfirmation: false,
      movedLogin: false,
      turns: false,
      run: false,
    });
    // The next sign-out shows an empty form, whichever way the user has come in.
    reaction(
      () => services.session.state === 'signedOut',
      (isSignedOut) => !isSignedOut && this.clear(),
    );
  }

  get hasDeveloperOptions(): boolean {
    return this.logoTaps >= tapsForDeveloperOptions;
  }

  tapLogo(): void {
    this.logoTaps++;
  }

  setField(field: keyof LoginFlow['fields'], text: string): void {
    this.fields[field] = text;
  }

  acceptRules(isAccepted: boolean): void {
    this.acceptsRules = isAccepted;
  }

  /** Shows another form, or the same one with a message. */
  show(form: LoginForm, message?: LoginMessage): void {
    if (this.form === 'newPassword' && form !== 'newPassword') this.clearFields();
    this.form = form;
    this.message = message;
  }

  noticeShown(): void {
    this.notice = undefined;
  }

  /**
   * Asks both cabinets, since either may have the account, unless a developer has chosen one. Asks again if the phone
   * has cut off the requests in the background: that does no harm.
   */
  signIn(): Promise<void> {
    const { access, calls, messages } = this.services;
    const { cabinet, address } = access;
    const credentials = { email: this.fields.email, password: this.fields.password };
    const logIn = () => {
      messages.discard();
      return this.hasDeveloperOptions ? calls.logIn(cabinet, address, credentials) : this.logInToEither(credentials);
    };
    return this.run(
      (turn) => retryInForeground(logIn, turn),
      (admission) => this.enter(admission, credentials.email),
      (failure) => this.handleFailure(failure, credentials),
    );
  }

  signInAsGuest(): Promise<void> {
    const { access, calls, session } = this.services;
    const { cabinet, address } = access;
    return this.run(
      () => calls.logInAsGuest(cabinet, address),
      async ({ token, isAdmin }) => {
        await session.enter({ cabinet, address, token, isAdmin, email: '', isDemo: true });
        return { phase: 'entered' };
      },
    );
  }

  /** Signs in with the token that the cabinet at this address sent when another device approved this one. */
  signInByQr(token: string, address: string): Promise<void> {
    const { calls, session } = this.services;
    return this.run(
      () => calls.ownerOf(token, address),
      async (email) => {
        await session.enter({ cabinet: 'new', address, token, email });
        return { phase: 'entered' };
      },
    );
  }

  signInAsAdmin(): Promise<void> {
    const { access, admin, session } = this.services;
    const { email, password } = this.fields;
    const { address } = access;
    return this.run(
      () => admin.signIn({ email, password }, address),
      async () => {
        await session.openConsole(originOf(address));
        return {};
      },
      (failure) => ({ message: { title: adminFailureText(failure) } }),
    );
  }

  register(): Promise<void> {
    const { access, calls } = this.services;
    const { email, password } = this.fields;
    return this.run(
      () => calls.register(access.cabinet, access.address, { email, password }).catch(rethrowAsSignInDoubt),
      () => {
        this.clearFields();
        return { form: 'login', notice: 'registrationEmailSent' };
      },
      (failure) => {
        if (failureCode(failure) !== existsInOldCabinet) return this.handleFailure(failure);
        this.movedLogin = normaliseLogin(email);
        this.clearFields(email);
        return { message: failureMessage(failure), form: 'login' };
      },
    );
  }

  /** Requests the e-mail with the link to a new password, even if only the other cabinet knows the account. */
  recover(): Promise<void> {
    const { access, calls, settings } = this.services;
    const { cabinet, address } = access;
    const { email } = this.fields;
    const sendLink = async () => {
      try {
        await calls.sendResetLink(cabinet, address, email);
      } catch (failure) {
        if (this.hasDeveloperOptions || !unknownEmailMessage(failure)) throw failure;
        if (cabinet === 'old') await calls.sendResetLink('new', this.newAddressOf(email), email);
        else await calls.sendResetLink('old', oldCabinetAddress(settings.current), email);
      }
    };
    return this.run(
      sendLink,
      () => ({ form: 'login', notice: 'recoveryEmailSent' }),
      (failure) => {
        const message = unknownEmailMessage(failure) ?? (cabinet === 'new' ? linkFailureMessage(failure) : undefined);
        return message ? { message } : this.handleFailure(failure);
      },
    );
  }

  /** Opens a link from an e-mail. A confirmation that is running or has succeeded isn't repeated. */
  async openLink({ kind, code, address }: AccountLink): Promise<void> {
    const { calls } = this.services;
    const server = this.knownAddress(address);
    if (kind === 'reset') {
      const link = { code, address: server };
      return this.takeOver(server, () => calls.checkResetCode(code, server), { form: 'newPassword', link });
    }
    const confirmation = `${server} ${code}`;
    if (confirmation === this.lastConfirmation) return;
    this.lastConfirmation = confirmation;
    const confirm = () =>
      calls.confirmEmail(code, server).catch((failure: unknown) => {
        this.lastConfirmation = '';
        return rethrowAsSignInDoubt(failure);
      });
    await this.takeOver(server, confirm, { form: 'login', notice: 'accountActivated' });
  }

  /** Changes the password of the account whose link was opened. */
  async setPassword(): Promise<void> {
    const { link, services } = this;
    if (!link) return;
    await this.run(
      () => services.calls.setPassword(link.code, this.fields.password, link.address).catch(rethrowAsPasswordDoubt),
      async () => {
        await services.session.useServer('new', link.address);
        this.clearFields();
        return { form: 'login', notice: 'passwordChanged' };
      },
      (failure) => ({ message: linkFailureMessage(failure) }),
    );
  }

  /** The stored account has to sign in again. */
  accountRefused(email: string, failure?: unknown): void {
    this.clearFields(email);
    if (failure instanceof ConfirmationPending && failure.mailSent) this.notice = 'emailUnconfirmed';
    else if (failure instanceof SessionFailure) this.message = { title: failureText(failure) };
    else if (failure && !(failure instanceof AccountMovedFailure)) this.message = failureMessage(failure);
  }

  /** Any answer of the old cabinet can say so. A sign-in in progress handles that by itself. */
  accountMoved(answer: JsonMap): void {
    if (this.phase !== 'loading') this.offerMove(answer);
  }

  /** Moves on to the new cabinet, and signs in there with the credentials that the old one has just refused, if any. */
  async moveTo(address: string, credentials?: Credentials): Promise<void> {
    const { session, settings, calls } = this.services;
    const { production } = buildSettings.newCabinet;
    const server = isSecureAddress(address) ? originOf(address) : settings.current.cloudServerUrl || production;
    const email = credentials?.email ?? (this.fields.email || session.account?.email || '');
    this.abandonSignIn();
    this.movedLogin = normaliseLogin(email);
    this.form = 'login';
    await this.run(
      async () => {
        await session.signOut('moved');
        await session.useServer('new', server, { cloudServerUrl: server === production ? undefined : server });
        return credentials && calls.logIn('new', server, credentials);
      },
      (admission) => {
        if (admission) return this.enter(admission, email);
        this.clearFields(email);
        return {};
      },
      (failure) => this.handleFailure(failure, credentials),
    );
  }

  /** Opens the home. */
  openHome(): void {
    this.phase = 'idle';
    this.services.session.open();
  }

  /** The user goes back before the home has opened. */
  async cancel(): Promise<void> {
    this.services.messages.discard();
    await this.services.session.signOut('user');
    runInAction(() => (this.phase = 'idle'));
  }

  /**
   * Signs out the current user once the cloud has accepted a link's code. Until then, only the sign-in page shows the
   * link's form.
   */
  private async takeOver(server: string, check: () => Promise<void>, { notice, ...formState }: Outcome): Promise<void> {
    const { session, messages } = this.services;
    const accept = async () => {
      await session.signOut('link');
      await session.useServer('new', server);
      messages.discard();
      this.clearFields();
      return { ...formState, notice };
    };
    if (this.phase === 'idle') {
      if (session.state === 'signedOut') {
        this.clearFields();
        Object.assign(this, formState);
      }
      return this.run(check, accept, (failure) => this.refuseLink(failure, formState));
    }
    // A sign-in in progress continues unless the code is accepted.
    try {
      await check();
    } catch (failure) {
      return void this.refuseLink(failure);
    }
    this.abandonSignIn();
    await this.run(async () => {}, accept);
  }

  /** Tells why above the link's form, or in a notice if the sign-in page is hidden or busy. */
  private refuseLink(failure: unknown, formState?: Outcome): Outcome {
    const { session, notices } = this.services;
    const message = linkFailureMessage(failure);
    when(
      () => session.state !== 'starting',
      () => {
        if (formState && session.state === 'signedOut') Object.assign(this, formState, { message });
        else notices.show({ title: message.title, tone: 'error' }, 6);
      },
    );
    return {};
  }

  private abandonSignIn() {
    this.turns.stop();
    this.phase = 'idle';
  }

  private clear() {
    this.clearFields();
    this.message = undefined;
    this.notice = undefined;
  }

  private clearFields(email = '') {
    Object.assign(this.fields, { email, password: '', passwordAgain: '' });
  }

  /** Sends one request at a time, and shows its outcome unless the sign-in was abandoned meanwhile. */
  private async run<T>(
    request: (turn: Turn) => Promise<T>,
    succeed: (response: T) => Outcome | Promise<Outcome>,
    fail: (failure: unknown) => Outcome = (failure) => this.handleFailure(failure),
  ): Promise<void> {
    if (this.phase === 'loading') return;
    const turn = this.turns.next();
    const setState = (state: Outcome) => runInAction(() => Object.assign(this, state));
    setState({ phase: 'loading', message: undefined, notice: undefined });
    try {
      const answer = await request(turn);
      if (turn.isOver) return;
      const outcome = await succeed(answer);
      if (!turn.isOver) setState({ phase: 'idle', ...outcome });
    } catch (failure) {
      if (!turn.isOver) setState({ phase: 'idle', ...fail(failure) });
    }
  }

  private async logInToEither(credentials: Credentials): Promise<Admission> {
    const { calls, settings } = this.services;
    // A user whom the new cabinet lets in doesn't wait for the old one.
    const oldCall = new AbortController();
    const logInToNew = async () => {
      const admission = await calls.logIn('new', this.newAddressOf(credentials.email), credentials);
      oldCall.abort();
      return admission;
    };
    const [oldResult, newResult] = await Promise.allSettled([
      calls.logIn('old', oldCabinetAddress(settings.current), credentials, oldCall.signal),
      logInToNew(),
    ]);
    if (newResult.status === 'fulfilled') return newResult.value;
    const newFailure: unknown = newResult.reason;
    if (oldResult.status === 'rejected') throw clearerFailure(oldResult.reason, newFailure);
    // Both are asked again once the app or the connection is back.
    if (isBrokenOff(newFailure)) throw newFailure;
    // The new cabinet may know the account, too. After a timeout, asking again would double the wait.
    return newFailure instanceof ConnectionFailure ? logInToNew().catch(() => oldResult.value) : oldResult.value;
  }

  /** The new cabinet's address for an account. */
  private newAddressOf(email: string): string {
    const { current } = this.services.settings;
    return current.movedAccounts.get(normaliseLogin(email)) ?? newCabinetAddress(current);
  }

  private async enter({ cabinet, address, token, isAdmin, answer }: Admission, email: string): Promise<Outcome> {
    const { session, settings, messages } = this.services;
    const login = normaliseLogin(email);
    const hasJustMoved = cabinet === 'new' && answer.ze2_migrated === true;
    const changes: Partial<AppSettings> =
      cabinet === 'old' ? { partnerBrand: answer.rurid === true, moveUrl: offeredAddressIn(answer) } : {};
    const { movedAccounts } = settings.current;
    if (hasJustMoved || (cabinet === 'new' && login === this.movedLogin))
      changes.movedAccounts = new Map(movedAccounts).set(login, address);
    messages.hold();
    if (hasJustMoved) void messages.show(welcomeMessage(login));
    if (cabinet === 'old' && (login === this.movedLogin || movedAccounts.has(login)))
      void messages.show(stillInOldMessage());
    this.movedLogin = '';
    await session.enter({ cabinet, address, token, isAdmin, email, settings: changes });
    return { phase: 'entered' };
  }

  /** Tells why a request has failed, or leads on to the other cabinet. */
  private handleFailure(failure: unknown, credentials?: Credentials): Outcome {
    if (failure instanceof AccountMovedFailure) {
      this.offerMove(failure.details, credentials);
      return {};
    }
    if (failureCode(failure) === stillInOldCabinet && credentials) this.stayInOldCabinet(credentials.email);
    return { message: failureMessage(failure) };
  }

  private stayInOldCabinet(email: string) {
    const { session, settings } = this.services;
    const movedAccounts = new Map(settings.current.movedAccounts);
    movedAccounts.delete(normaliseLogin(email));
    this.movedLogin = '';
    void session.useServer('old', buildSettings.oldCabinet.production, { movedAccounts });
  }

  private offerMove(answer: JsonMap, credentials?: Credentials) {
    const action = () => void this.moveTo(newAddressIn(answer), credentials);
    void this.services.messages.show(movedMessage(), { action });
  }

  /** The known server that a link names, or the default: a new password must go to no other. */
  private knownAddress(address = ''): string {
    const { current } = this.services.settings;
    const knownServers = [...newCabinetList(current), ...current.movedAccounts.values()].filter(isSecureAddress);
    const server = knownServers.find((one) => originOf(one) === originOf(address));
    return server ?? (current.cloudServerUrl || buildSettings.newCabinet.production);
  }
}

/** Without an answer, the account may be registered or confirmed, and a second try is refused. */
function rethrowAsSignInDoubt(failure: unknown): never {
  return rethrowAsDoubt(failure, translate('login.doubt'));
}

/** Which failure to show once both cabinets have refused a sign-in. */
function clearerFailure(oldFailure: unknown, newFailure: unknown): unknown {
  const knowsAccount = (failure: unknown) =>
    failure instanceof AccountMovedFailure || failure instanceof ConfirmationPending;
  if (knowsAccount(oldFailure)) return oldFailure;
  if (knowsAccount(newFailure)) return newFailure;
  // The new cabinet only refers to the old one, which has given the reason.
  if (failureCode(newFailure) === stillInOldCabinet) return oldFailure;
  // A gateway's page isn't an answer of the new cabinet.
  const newDetails = failureDetails(newFailure) ?? {};
  const hasReason = apiErrorCode(newDetails) || newDetails.message;
  if (hasReason && errorTitle(newDetails)) return newFailure;
  // Both are asked again.
  if (isBrokenOff(newFailure)) return newFailure;
  const isUnsure = !isRefusal(newFailure) && unknownEmailMessage(oldFailure);
  return isUnsure ? new UnsureRefusal(failureDetails(oldFailure)!) : oldFailure;
}
