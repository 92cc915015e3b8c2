/** The answer belongs to an earlier account, server or question; it is never shown. */
export class StaleAnswer extends Error {
  override readonly name = 'StaleAnswer';
  constructor() {
    super('Answer came too late');
  }
}

export interface Turn {
  readonly isOver: boolean;
}

/** Tells whether an answer still counts: a turn is over once a newer one has begun, or with the epoch it began in. */
export class Turns {
  private latest = 0;

  constructor(private readonly epoch: () => number = () => 0) {}

  next(): Turn {
    const own = ++this.latest;
    const epoch = this.epoch();
    const isOver = () => own !== this.latest || epoch !== this.epoch();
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

/** Fails in this way when the step takes longer; what comes later is dropped. The error is made when it's needed. */
export function inTime<T>(step: () => Promise<T>, limitMs: number, late: () => Error): Promise<T> {
  return new Promise((resolve, reject) => {
    // Set first: it speaks before any equal limit within the step.
    const timer = setTimeout(() => reject(late()), limitMs);
    void step()
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}
