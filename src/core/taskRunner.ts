import { makeAutoObservable, observableRef, runInAction } from 'mobx';

interface WorkOptions {
  /** Whether the needed data is there. */
  isReady?: () => boolean;
  /** Called with a failure that comes after its page is gone. */
  tellLate?: (failure: unknown) => void;
}

/** Runs one task at a time, and keeps why the last one failed. */
export class TaskRunner {
  isRunning = false;
  failure: unknown = undefined;
  private isPageGone = false;

  constructor(private readonly options: WorkOptions = {}) {
    makeAutoObservable<TaskRunner, 'options' | 'isPageGone'>(this, {
      failure: observableRef,
      options: false,
      isPageGone: false,
    });
  }

  get canBegin(): boolean {
    return !this.isRunning && (this.options.isReady?.() ?? true);
  }

  /** Clears the last failure. */
  clearFailure(): void {
    this.failure = undefined;
  }

  /** The page is gone; a running task goes on. */
  detach(): void {
    this.isPageGone = true;
  }

  /** Does nothing during another task. Resolves to whether it succeeded. */
  async run(task: () => Promise<unknown>): Promise<boolean> {
    if (!this.canBegin) return false;
    this.isRunning = true;
    this.failure = undefined;
    let failure: unknown;
    try {
      await task();
    } catch (error) {
      failure = error ?? new Error('Unknown failure');
    }
    runInAction(() => {
      this.isRunning = false;
      this.failure = failure;
    });
    if (failure !== undefined && this.isPageGone) this.options.tellLate?.(failure);
    return failure === undefined;
  }
}
