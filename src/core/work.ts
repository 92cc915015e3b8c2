import { makeAutoObservable, observableRef, runInAction } from 'mobx';

interface WorkOptions {
  /** Whether what is worked on is there. */
  isReady?: () => boolean;
  /** Told what has failed once the page that would show it is gone. */
  tellLate?: (failure: unknown) => void;
}

/** One work at a time, and why the last one has failed. */
export class Work {
  isRunning = false;
  failure: unknown = undefined;
  private isLeft = false;

  constructor(private readonly options: WorkOptions = {}) {
    makeAutoObservable<Work, 'options' | 'isLeft'>(this, { failure: observableRef, options: false, isLeft: false });
  }

  get canBegin(): boolean {
    return !this.isRunning && (this.options.isReady?.() ?? true);
  }

  /** What has failed concerns nobody any more. */
  forget(): void {
    this.failure = undefined;
  }

  /** The page is gone, but not what it has begun. */
  leave(): void {
    this.isLeft = true;
  }

  /** Begins nothing while something else runs. Tells whether it is done. */
  async run(work: () => Promise<unknown>): Promise<boolean> {
    if (!this.canBegin) return false;
    this.isRunning = true;
    this.failure = undefined;
    let failure: unknown;
    try {
      await work();
    } catch (error) {
      failure = error ?? new Error('Unknown failure');
    }
    runInAction(() => {
      this.isRunning = false;
      this.failure = failure;
    });
    if (failure !== undefined && this.isLeft) this.options.tellLate?.(failure);
    return failure === undefined;
  }
}
