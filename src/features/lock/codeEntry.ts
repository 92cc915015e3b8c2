import { makeAutoObservable, runInAction } from 'mobx';
import type { AppLock } from '../../core/auth/appLock';
import { TaskRunner } from '../../core/taskRunner';
import { translate } from '../../core/texts/translate';

export const codeLength = 4;

/** Why a code is requested: the start, a change of the lock, a new code, or the first one after a sign-in. */
export type LockPurpose = 'unlock' | 'confirm' | 'change' | 'set' | 'first';

/** The code being typed. A new one is typed twice. */
export type Stage = 'old' | 'new' | 'again';

interface CodeListener {
  /** Called when the right code was typed, or a new one has been set. */
  accepted(): Promise<void> | void;
  failed(failure: unknown): void;
}

/** The state and the rules of the keypad. */
export class CodeEntry {
  stage: Stage;
  readonly typedCodes: Record<Stage, string> = { old: '', new: '', again: '' };
  /** True for a second after a wrong code. */
  isWrong = false;
  /** True while the accepted code takes effect. */
  isBusy = false;
  /** The biometrics that can open the lock instead. */
  biometrics: 'finger' | 'face' | undefined = undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly promptRunner = new TaskRunner();

  constructor(
    readonly purpose: LockPurpose,
    private readonly lock: AppLock,
    private readonly listener: CodeListener,
  ) {
    this.stage = this.firstStage;
    makeAutoObservable<CodeEntry, 'lock' | 'listener' | 'timer' | 'promptRunner'>(this, {
      purpose: false,
      lock: false,
      listener: false,
      timer: false,
      promptRunner: false,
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
    if (this.typedCodes.again === this.typedCodes.new) return '';
    return translate(isChange ? 'Enter new access code again' : 'Enter access code again');
  }

  /** Whether the stored code is requested, which the user may have forgotten. */
  get asksForStoredCode(): boolean {
    return this.stage === 'old';
  }

  /** Whether the keypad's last key erases. It has other uses until the user types the stored code. */
  get canErase(): boolean {
    return this.stage !== 'old' || this.typedCodes.old !== '';
  }

  press(digit: number): void {
    if (!this.acceptsKeys) return;
    const entry = this.typedCodes[this.stage] + digit;
    this.typedCodes[this.stage] = entry;
    if (entry.length === codeLength) void this.checkEntry();
  }

  erase(): void {
    if (this.acceptsKeys) this.typedCodes[this.stage] = this.typedCodes[this.stage].slice(0, -1);
  }

  open(): void {
    if (this.purpose !== 'unlock' || !this.lock.takesBiometrics) return;
    this.biometrics = 'finger';
    void this.loadBiometrics();
    void this.askBiometrics();
  }

  /**
   * Does nothing until the last prompt is closed and its result has taken effect: Android would take the result of the
   * first prompt for the second one's.
   */
  async askBiometrics(): Promise<void> {
    await this.promptRunner.run(async () => {
      if (await this.lock.askBiometrics()) await this.accept();
    });
  }

  close(): void {
    clearTimeout(this.timer);
  }

  /** False while a full entry is being checked, or takes effect. */
  private get acceptsKeys(): boolean {
    return !this.isBusy && this.typedCodes[this.stage].length < codeLength;
  }

  private get firstStage(): Stage {
    return this.purpose === 'set' || this.purpose === 'first' ? 'new' : 'old';
  }

  private async loadBiometrics(): Promise<void> {
    const kinds = await this.lock.biometricKinds();
    runInAction(() => {
      if (kinds?.includes('face')) this.biometrics = 'face';
      else if (kinds?.length === 0) this.biometrics = undefined;
    });
  }

  private async checkEntry(): Promise<void> {
    const { old, new: newCode, again } = this.typedCodes;
    if (this.stage === 'new') {
      this.stage = 'again';
      return;
    }
    if (this.stage === 'again') {
      if (again !== newCode) return this.refuse('new');
      this.schedule(500, () => void this.accept(() => this.lock.setCode(newCode)));
    } else if (!(await this.lock.isRight(old))) this.refuse('old');
    else if (this.purpose === 'change') this.startStage('new');
    else this.schedule(100, () => void this.accept());
  }

  private refuse(next: Stage) {
    runInAction(() => (this.isWrong = true));
    this.schedule(1000, () => this.startStage(next));
  }

  private startStage(stage: Stage) {
    runInAction(() => {
      Object.assign(this.typedCodes, { old: '', new: '', again: '' });
      this.stage = stage;
      this.isWrong = false;
    });
  }

  /** Takes the code as accepted. After a failure, the entry is empty for the next try. */
  private async accept(saveCode?: () => Promise<void>): Promise<void> {
    runInAction(() => (this.isBusy = true));
    try {
      await saveCode?.();
      await this.listener.accepted();
    } catch (failure) {
      this.startStage(this.firstStage);
      this.listener.failed(failure);
    }
    runInAction(() => (this.isBusy = false));
  }

  private schedule(ms: number, step: () => void) {
    this.timer = setTimeout(step, ms);
  }
}
