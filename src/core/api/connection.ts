import { makeObservable, observable, reaction, runInAction } from 'mobx';
import type { Http, HttpRequest } from '../../platform/http';
import type { Platform } from '../../platform/platform';
import type { Access } from './access';
import { SwallowedRequest } from './errors';
import { originOf } from './servers';

/** After this time without an answer the server is checked; the check itself may take as long. */
const checkAfter = 2_500;
const checkAfterBreak = 1_000;
const recheckPause = 5_000;
/** Answers that survived a loss arrive within this time. */
const lateAnswerLimit = 5_000;

/**
 * Whether the account's server can be reached, judged by all data from it. A slow or broken request is no proof of a
 * loss; it only triggers a check.
 */
export class CloudConnection {
  isLost = false;
  /** When data last arrived, by `Date.now()`; 0 before that. */
  lastHeard = 0;
  /** The same by `performance.now()`, like all times compared here: phones correct their clock once they are online. */
  private lastArrivalAt = 0;
  private wentOfflineAt = 0;
  private runningCheck: AbortController | undefined;
  private recheckTimer: ReturnType<typeof setTimeout> | undefined;
  /** Callbacks that fail the late requests; cleared when data arrives. */
  private readonly lateRequests = new Set<() => void>();

  constructor(
    private readonly device: Pick<Platform, 'http' | 'lifecycle' | 'network'>,
    private readonly access: Pick<Access, 'address'>,
  ) {
    const { lifecycle, network } = device;
    makeObservable(this, { isLost: observable });
    reaction(
      () => (lifecycle.isActive ? (network.isOn ? 'online' : 'offline') : 'background'),
      (state) => {
        this.stopChecking();
        if (state === 'offline') {
          this.wentOfflineAt = performance.now();
          this.reportLoss();
        }
        if (state !== 'background' && this.isLost) void this.check();
      },
      { fireImmediately: true },
    );
  }

  /** Sends any request. Requests to other servers don't count here. */
  readonly http: Http = (request) =>
    originOf(request.url) === originOf(this.access.address) ? this.send(request) : this.device.http(request);

  /** Sends a request to the account's server, under any of its host names. */
  readonly send: Http = async (request) => {
    const sentAt = performance.now();
    const watch = this.watchRequest(request, sentAt);
    try {
      const answer = await Promise.race([this.device.http(request), watch.lossFailure]);
      this.recordArrival(sentAt);
      return answer;
    } catch (error) {
      const brokeAt = performance.now();
      if (!request.signal?.aborted) setTimeout(() => this.suspectLoss(brokeAt), checkAfterBreak);
      throw error;
    } finally {
      watch.end();
    }
  };

  /** Called when data has arrived. `requestedAt` is the time of its request. */
  recordArrival(requestedAt: number): void {
    // Data in flight when the network went down doesn't prove that it is back.
    if (this.isLost && requestedAt < this.wentOfflineAt) return;
    this.lastHeard = Date.now();
    this.lastArrivalAt = performance.now();
    // Earlier requests have reached the server, however long their answers take.
    if (!this.isLost) return this.lateRequests.clear();
    const overdueRequests = [...this.lateRequests];
    setTimeout(() => overdueRequests.forEach((giveUp) => giveUp()), lateAnswerLimit);
    runInAction(() => (this.isLost = false));
  }

  /** Checks the server, unless data has arrived since then. */
  suspectLoss(since = performance.now()): void {
    if (this.lastArrivalAt <= since && !this.runningCheck && this.device.lifecycle.isActive) void this.check();
  }

  /** Checks the server once the request is late. `lossFailure` rejects if the request was lost with the connection. */
  private watchRequest({ body }: HttpRequest, sentAt: number) {
    let giveUp = () => {};
    const lossFailure = new Promise<never>(
      (_, reject) => (giveUp = () => reject(new SwallowedRequest('Lost with the connection'))),
    );
    // An upload may take long, and can itself keep the check from getting through.
    const isFile = typeof body === 'object';
    const lateTimer = setTimeout(() => {
      if (!isFile) this.lateRequests.add(giveUp);
      this.suspectLoss(sentAt);
    }, checkAfter);
    const end = () => {
      clearTimeout(lateTimer);
      this.lateRequests.delete(giveUp);
    };
    return { lossFailure, end };
  }

  private async check() {
    const { address } = this.access;
    this.stopChecking();
    if (!address) return;
    const runningCheck = (this.runningCheck = new AbortController());
    const requestedAt = performance.now();
    const timeout = setTimeout(() => runningCheck.abort(), checkAfter);
    const isReachable = await this.device.network.ping(originOf(address), runningCheck.signal).then(
      () => true,
      () => false,
    );
    clearTimeout(timeout);
    if (runningCheck !== this.runningCheck) return;
    this.runningCheck = undefined;
    if (isReachable) return this.recordArrival(requestedAt);
    if (this.lastArrivalAt > requestedAt) return;
    this.reportLoss();
    this.recheckTimer = setTimeout(() => this.isLost && void this.check(), recheckPause);
  }

  private stopChecking() {
    clearTimeout(this.recheckTimer);
    this.runningCheck?.abort();
    this.runningCheck = undefined;
  }

  private reportLoss() {
    runInAction(() => (this.isLost = true));
  }
}
