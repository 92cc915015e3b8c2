import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { AccountMovedFailure, failureDetails } from '../api/errors';
import { errorTitle } from '../api/errorTexts';
import { newCabinetAddress, oldCabinetAddress } from '../api/servers';
import type { JsonMap } from '../json/json';
import { normaliseLogin, type AppSettings, type Settings } from '../settings/appSettings';
import { Turns } from '../turns';
import type { Session } from './session';
import type { Admission, Credentials, SignInCalls } from './signInCalls';

export interface LoginMessage {
  title: string;
  details?: string;
}

/** Every way into an account, with what the sign-in page shows of it. */
export class LoginFlow {
  phase: 'idle' | 'loading' | 'authenticated' = 'idle';
  /** A message of the form's own, or the failure of a call. */
  message: LoginMessage | unknown = undefined;
  private readonly turns = new Turns();

  constructor(
    private readonly session: Session,
    private readonly settings: Settings,
    private readonly calls: SignInCalls,
  ) {
    makeAutoObservable<LoginFlow, 'session' | 'settings' | 'calls' | 'turns'>(this, {
      message: observableRef,
      session: false,
      settings: false,
      calls: false,
      turns: false,
    });
  }

  say(message: LoginMessage | undefined): void {
    this.message = message;
  }

  /** Nobody knows in which cabinet an account lives: both are asked at once, and the new one wins. */
  async signIn(credentials: Credentials): Promise<void> {
    if (this.phase === 'loading') return;
    const turn = this.turns.next();
    this.phase = 'loading';
    this.message = undefined;
    try {
      const admission = await this.askBoth(credentials);
      if (turn.isOver) return;
      await this.session.enter({
        ...pick(admission),
        email: credentials.email,
        settings: admission.cabinet === 'old' ? partnerSettings(admission.answer) : {},
      });
      runInAction(() => (this.phase = 'authenticated'));
    } catch (failure) {
      if (turn.isOver) return;
      runInAction(() => {
        this.phase = 'idle';
        this.message = failure;
      });
    }
  }

  /** The home has opened, or the user has thought better of it. */
  finish(): void {
    this.phase = 'idle';
  }

  private async askBoth(credentials: Credentials): Promise<Admission> {
    const { current } = this.settings;
    const moved = current.movedAccounts.get(normaliseLogin(credentials.email));
    const [old, recent] = await Promise.allSettled([
      this.calls.logIn('old', oldCabinetAddress(current), credentials),
      this.calls.logIn('new', moved ?? newCabinetAddress(current), credentials),
    ]);
    if (recent.status === 'fulfilled') return recent.value;
    if (old.status === 'fulfilled') return old.value;
    if (old.reason instanceof AccountMovedFailure) throw old.reason;
    const details = failureDetails(recent.reason);
    throw details && errorTitle(details) ? recent.reason : old.reason;
  }
}

function pick({ cabinet, address, token, isAdmin }: Admission) {
  return { cabinet, address, token, isAdmin };
}

function partnerSettings(answer: JsonMap): Partial<AppSettings> {
  const moveUrl = typeof answer.va3_url === 'string' ? answer.va3_url : '';
  return { partnerBrand: answer.rurid === true, moveUrl: answer.va3_allowed === true ? moveUrl : undefined };
}
