import { makeObservable, observable, reaction, runInAction } from 'mobx';
import type { Http } from '../../platform/http';
import type { Platform } from '../../platform/platform';
import type { Access } from './access';
import { SwallowedRequest } from './errors';
import { originOf } from './servers';

/** After this time without an answer the server is checked; the check itself may take as long. */
const patience = 2_500;
const afterBreak = 1_000;
const pause = 5_000;
/** Answers that survived a loss arrive within this time. */
const afterReturn = 5_000;

/**
 * Whether the account's server can be reached, judged by all data from it. A slow or broken request is no proof of a
 * loss; it only triggers a check.
 */
export class CloudConnection {
  isLost = false;
  /** When data last arrived, by `Date.now()`; 0 before that. */
  lastHeard = 0;
  /** The same by `performance.now()`, like all times compared here: phones correct their clock once they are online. */
  private heardAt = 0;
  private offAt = 0;
  private question: AbortController | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Callbacks that fail the late requests; cleared when data arrives. */
  private readonly late = new Set<() => void>();

  constructor(
    private readonly device: Pick<Platform, 'http' | 'lifecycle' | 'network'>,
    private readonly access: Pick<Access, 'address'>,
  ) {
    const { lifecycle, network } = device;
    makeObservable(this, { isLost: observable });
    reaction(
      () => (lifecycle.isActive ? (network.isOn ? 'on' : 'off') : 'aside'),
      (state) => {
        this.stopAsking();
        if (state === 'off') {
          this.offAt = performance.now();
          this.lose();
        }
        if (state !== 'aside' && this.isLost) void this.ask();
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
    let giveUp = () => {};
    const lost = new Promise<never>(
      (_, reject) => (giveUp = () => reject(new SwallowedRequest('Lost with the connection'))),
    );
    // An upload may take long, and can itself keep the check from getting through.
    const isFile = typeof request.body === 'object';
    const late = setTimeout(() => {
      if (!isFile) this.late.add(giveUp);
      this.doubt(sentAt);
    }, patience);
    try {
      const answer = await Promise.race([this.device.http(request), lost]);
      this.hear(sentAt);
      return answer;
    } catch (error) {
      const brokeAt = performance.now();
      if (!request.signal?.aborted) setTimeout(() => this.doubt(brokeAt), afterBreak);
      throw error;
    } finally {
      clearTimeout(late);
      this.late.delete(giveUp);
    }
  };

  /** Called when data has arrived that was requested at `askedAt`. */
  hear(askedAt: number): void {
    // Data in flight when the network went down doesn't prove that it is back.
    if (this.isLost && askedAt < this.offAt) return;
    this.lastHeard = Date.now();
    this.heardAt = performance.now();
    // Earlier requests have reached the server, however long their answers take.
    if (!this.isLost) return this.late.clear();
    const swallowed = [...this.late];
    setTimeout(() => swallowed.forEach((giveUp) => giveUp()), afterReturn);
    runInAction(() => (this.isLost = false));
  }

  /** Checks the server, unless data has arrived since then. */
  doubt(since = performance.now()): void {
    if (this.heardAt <= since && !this.question && this.device.lifecycle.isActive) void this.ask();
  }

  private async ask() {
    const { address } = this.access;
    this.stopAsking();
    if (!address) return;
    const question = (this.question = new AbortController());
    const askedAt = performance.now();
    const limit = setTimeout(() => question.abort(), patience);
    const isThere = await this.device.network.reach(originOf(address), question.signal).then(
      () => true,
      () => false,
    );
    clearTimeout(limit);
    if (question !== this.question) return;
    this.question = undefined;
    if (isThere) return this.hear(askedAt);
    if (this.heardAt > askedAt) return;
    this.lose();
    this.timer = setTimeout(() => this.isLost && void this.ask(), pause);
  }

  private stopAsking() {
    clearTimeout(this.timer);
    this.question?.abort();
    this.question = undefined;
  }

  private lose() {
    runInAction(() => (this.isLost = true));
  }
}
