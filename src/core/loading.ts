import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { type Turn, Turns } from './turns';

/** The state of a page's request: in progress, then a value or a failure. A failure keeps the last value. */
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

  /** Never rejects; `state` and `error` hold the outcome. */
  async load(): Promise<void> {
    const turn = this.turns.next();
    this.state = 'loading';
    try {
      const value = await retryInForeground(this.fetch, turn);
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

  /** The value can't be used, or is no longer valid. */
  refuse(error: unknown): void {
    this.value = undefined;
    this.error = error;
    this.state = 'failed';
  }

  /** Ignores the answer if it is still in flight. */
  close(): void {
    this.turns.stop();
  }
}

/** A request without an answer. */
export abstract class NoAnswer extends Error {
  /** Set if the app was in the background. Resolves once it is back. */
  whenActive?: () => Promise<void>;
  /** Whether the connection was lost meanwhile, and is back. */
  isLossOver = false;
}

/** Whether a request has no answer because the app was in the background, or the connection was lost for a while. */
export const isBrokenOff = (failure: unknown): failure is NoAnswer =>
  failure instanceof NoAnswer && (failure.whenActive !== undefined || failure.isLossOver);

/** The app is in the background, so nothing was sent and no failure is shown. Callers can ask again on its return. */
export class BackgroundFailure extends NoAnswer {
  override readonly name = 'BackgroundFailure';
  constructor(override readonly whenActive: () => Promise<void>) {
    super();
  }
}

/**
 * Sends a request that only reads, and repeats it if the app was in the background or the connection was lost. Waits
 * until that is over, and stops if the answer would be stale.
 */
export async function retryInForeground<T>(request: () => Promise<T>, turn: Turn): Promise<T> {
  try {
    return await request();
  } catch (failure) {
    if (!isBrokenOff(failure) || turn.isOver) throw failure;
    await failure.whenActive?.();
    if (turn.isOver) throw failure;
    return retryInForeground(request, turn);
  }
}

/** Sends a change at once, or as soon as the app is back if it is in the background. */
export async function onceActive(send: () => Promise<void>): Promise<void> {
  try {
    await send();
  } catch (failure) {
    if (!(failure instanceof BackgroundFailure)) throw failure;
    await failure.whenActive();
    await onceActive(send);
  }
}

/**
 * For requests that change something: `request.catch(reloadAndRethrow(() => list.reload()))`. After a failure, the list
 * may be out of date: the cloud has made the change and only its answer got lost, or it has refused the change because
 * another phone was first. Reloads once, without waiting for the result.
 */
export function reloadAndRethrow(reload: () => Promise<unknown>): (failure: unknown) => never {
  return (failure) => {
    void reload();
    throw failure;
  };
}
