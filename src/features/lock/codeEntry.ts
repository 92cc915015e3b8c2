import { makeAutoObservable, runInAction } from 'mobx';
import type { AppLock } from '../../core/auth/appLock';
import { translate } from '../../core/texts/translate';

export const codeLength = 4;

/** Why a code is asked: at the start, before a change of the lock, for a new code, or for the first one after a sign-in. */
export type LockPurpose = 'unlock' | 'confirm' | 'change' | 'set' | 'first';

/** A new code is typed twice. */
export type Stage = 'old' | 'new' | 'again';

interface CodeListener {
  /** The right code was typed, or a new one is set. */
  accepted(): Promise<void> | void;
  failed(failure: unknown): void;
}

/** The rules of the keypad. */
export class CodeEntry {
  stage: Stage;
  readonly entries: Record<Stage, string> = { old: '', new: '', again: '' };
  /** For a second after a wrong code. */
  isWrong = false;
  /** What follows the right code is on its way. */
  isBusy = false;
  /** How the phone can open the lock instead. */
  biometrics: 'finger' | 'face' | undefined = undefined;
  private isWaiting = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly purpose: LockPurpose,
    private readonly lock: AppLock,
    private readonly on: CodeListener,
  ) {
    this.stage = this.firstStage;
    makeAutoObservable<CodeEntry, 'lock' | 'on' | 'timer' | 'isWaiting'>(this, {
      purpose: false,
      lock: false,
      on: false,
      timer: false,
      isWaiting: false,
    });
  }

  get title(): string {
    const isChange = this.purpose === 'change';
    if (this.stage === 'old') {
      if (this.isWrong) return translate('Wrong access code');
      return translate(isChange ? 'Enter old access code' : 'Enter access code');
    }
    if (this.isWrong) return translate('Entered access codes are different');
    if (this.stage === 'new') return translate(isChange ? 'Enter new access code' : 'Set access code');
    if (this.entries.again === this.entries.new) return '';
    return translate(isChange ? 'Enter new access code again' : 'Enter access code again');
  }

  /** Whoever is asked for the stored code may have forgotten it. */
  get asksForOld(): boolean {
    return this.stage === 'old';
  }

  /** While the stored code is asked, the key serves others as long as nothing is typed. */
  get canErase(): boolean {
    return this.stage !== 'old' || this.entries.old !== '';
  }

  press(digit: number): void {
    const entry = this.entries[this.stage];
    if (this.isWaiting || entry.length === codeLength) return;
    this.entries[this.stage] = entry + digit;
    if (entry.length === codeLength - 1) void this.judge();
  }

  erase(): void {
    if (!this.isWaiting) this.entries[this.stage] = this.entries[this.stage].slice(0, -1);
  }

  open(): void {
    if (this.purpose !== 'unlock' || !this.lock.takesBiometrics) return;
    this.biometrics = 'finger';
    void this.learnBiometrics();
    void this.askBiometrics();
  }

  async askBiometrics(): Promise<void> {
    if (await this.lock.askBiometrics()) await this.accept();
  }

  close(): void {
    clearTimeout(this.timer);
  }

  private get firstStage(): Stage {
    return this.purpose === 'set' || this.purpose === 'first' ? 'new' : 'old';
  }

  private async learnBiometrics(): Promise<void> {
    const kinds = await this.lock.biometricKinds();
    runInAction(() => {
      if (kinds?.includes('face')) this.biometrics = 'face';
      else if (kinds?.length === 0) this.biometrics = undefined;
    });
  }

  private async judge(): Promise<void> {
    const { old, new: wanted, again } = this.entries;
    if (this.stage === 'new') {
      this.stage = 'again';
      return;
    }
    this.isWaiting = true;
    if (this.stage === 'again') {
      if (again !== wanted) return this.refuse('new');
      this.later(500, () => void this.accept(() => this.lock.setCode(wanted)));
    } else if (!(await this.lock.isRight(old))) this.refuse('old');
    else if (this.purpose === 'change') this.begin('new');
    else this.later(100, () => void this.accept());
  }

  private refuse(next: Stage) {
    runInAction(() => (this.isWrong = true));
    this.later(1000, () => this.begin(next));
  }

  private begin(stage: Stage) {
    runInAction(() => {
      Object.assign(this.entries, { old: '', new: '', again: '' });
      this.stage = stage;
      this.isWrong = false;
    });
    this.isWaiting = false;
  }

  /** If it leads nowhere, the next try needs no delete key. */
  private async accept(keep?: () => Promise<void>): Promise<void> {
    this.isWaiting = true;
    runInAction(() => (this.isBusy = true));
    try {
      await keep?.();
      await this.on.accepted();
    } catch (failure) {
      this.begin(this.firstStage);
      this.on.failed(failure);
    }
    runInAction(() => (this.isBusy = false));
  }

  private later(ms: number, step: () => void) {
    this.timer = setTimeout(step, ms);
  }
}
