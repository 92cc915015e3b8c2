import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type Turn, Turns } from './turns';

/** One answer for one page: in progress, then a value or a failure. A failure keeps the last value. */
export class Loading<T> {
  state: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle';
  value: T | undefined = undefined;
  error: unknown = undefined;
  private readonly turns = new Turns();

  constructor(private readonly fetch: () => Promise<T>) {
    makeAutoObservable<Loading<T>, 'turns' | 'fetch'>(this, {
      value: observableRef,
      error: observableRef,
      turns: false,
      fetch: false,
    });
  }

  /** Never fails; `state` and `error` tell. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    this.state = 'loading';
    try {
      const value = await askInFront(this.fetch, turn);
      if (turn.isOver) return;
      runInAction(() => {
        this.value = value;
        this.error = undefined;
        this.state = 'loaded';
      });
    } catch (error) {
      if (turn.isOver) return;
      runInAction(() => {
        this.error = error;
        this.state = 'failed';
      });
    }
  }

  /** What has come turns out to be of no use, or is of none any more. */
  refuse(error: unknown): void {
    this.value = undefined;
    this.error = error;
    this.state = 'failed';
  }

  /** What is still on its way is dropped. */
  close(): void {
    this.turns.stop();
  }
}

/** Nothing has come. */
export abstract class NoAnswer extends Error {
  /** Waits for the app's return, if it was away meanwhile. */
  whenActive?: () => Promise<void>;
  /** A loss of the connection has swallowed it, and is over. */
  isLossOver = false;
}

/** The app isn't in front; nothing was sent, and there is nobody to tell. Whoever still wants it asks when it is back. */
export class BackgroundFailure extends NoAnswer {
  override readonly name = 'BackgroundFailure';
  constructor(override readonly whenActive: () => Promise<void>) {
    super();
  }
}

/**
 * Only for what reads: what the app has not asked or not heard because it was put away, or its connection was lost, is
 * asked once it is back, as long as the answer still counts.
 */
export async function askInFront<T>(ask: () => Promise<T>, turn: Turn): Promise<T> {
  try {
    return await ask();
  } catch (failure) {
    if (!(failure instanceof NoAnswer && (failure.whenActive || failure.isLossOver)) || turn.isOver) throw failure;
    await failure.whenActive?.();
    if (turn.isOver) throw failure;
    return askInFront(ask, turn);
  }
}
