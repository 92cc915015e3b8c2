/** A stale answer: of an earlier account, server or request. Never shown. */
export class StaleAnswer extends Error {
  override readonly name = 'StaleAnswer';
  constructor() {
    super('Answer came too late');
  }
}

export interface Turn {
  readonly isOver: boolean;
}

/** Detects stale answers: a turn is over once a newer one has begun, or once the epoch has changed. */
export class Turns {
  private latest = 0;

  constructor(private readonly epoch: () => number = () => 0) {}

  next(): Turn {
    const turn = ++this.latest;
    const epoch = this.epoch();
    const isOver = () => turn !== this.latest || epoch !== this.epoch();
    return {
      get isOver() {
        return isOver();
      },
    };
  }

  /** Ends the running turn without beginning another. */
  stop(): void {
    this.latest++;
  }
}

/** Rejects with the error from `timeoutError` if the step takes longer than the limit; a later result is ignored. */
export function withTimeout<T>(step: () => Promise<T>, limitMs: number, timeoutError: () => Error): Promise<T> {
  return new Promise((resolve, reject) => {
    // Set first, to fire before an equal limit within the step.
    const timer = setTimeout(() => reject(timeoutError()), limitMs);
    void step()
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}
