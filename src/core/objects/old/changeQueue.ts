import type { Foreground } from '../../api/foreground';
import { StaleAnswer } from '../../turns';

/**
 * The order in which the changes of one object are sent. A change can wait for the user's next one, for an earlier
 * request or for a fresh snapshot, but all of them are sent at the latest when the app goes to the background.
 */
export class ChangeQueue {
  /** The account has signed out: whatever still waits is dropped. */
  isClosed = false;
  /** The last unanswered request for each path. */
  private readonly lastRequests = new Map<string, Promise<unknown>>();
  /** Cancels the calls that wait for a pause, by key. */
  private readonly waitingCalls = new Map<string, () => void>();

  constructor(private readonly foreground: Pick<Foreground, 'beforePause'>) {}

  /**
   * Sends after the earlier requests for these paths, and for wholes or parts of them: if one overtook another, the older
   * value would stay.
   */
  send(paths: readonly string[], request: () => Promise<unknown>): Promise<unknown> {
    const earlier = [...this.lastRequests].flatMap(([earlierPath, earlierRequest]) =>
      paths.some((path) => isWithin(path, earlierPath) || isWithin(earlierPath, path)) ? earlierRequest : [],
    );
    const sent = earlier.length ? this.sendAfter(Promise.allSettled(earlier), request) : request();
    const forget = () => {
      for (const path of paths) if (this.lastRequests.get(path) === sent) this.lastRequests.delete(path);
    };
    for (const path of paths) this.lastRequests.set(path, sent);
    void sent.then(forget, forget);
    return sent;
  }

  /** Sends once `earlier` has succeeded. */
  async sendAfter(earlier: Promise<unknown>, request: () => Promise<unknown>): Promise<unknown> {
    let sent: Promise<unknown> | undefined;
    const sendOnce = () => (sent ??= this.isClosed ? Promise.reject(new StaleAnswer()) : request());
    const stopListening = this.foreground.beforePause(() => void sendOnce().catch(() => {}));
    await earlier.finally(stopListening);
    return sendOnce();
  }

  /** Calls `send` once no further call with this key has come for a while. */
  sendAfterPause(key: string, send: () => void, pause: number): void {
    this.waitingCalls.get(key)?.();
    const run = () => {
      cancel();
      send();
    };
    const timer = setTimeout(run, pause);
    const stopListening = this.foreground.beforePause(run);
    const cancel = () => {
      clearTimeout(timer);
      stopListening();
      this.waitingCalls.delete(key);
    };
    this.waitingCalls.set(key, cancel);
  }

  close(): void {
    this.isClosed = true;
    for (const cancel of this.waitingCalls.values()) cancel();
  }
}

const isWithin = (path: string, whole: string) => `${path}.`.startsWith(`${whole}.`);
