import { makeObservable, observable, reaction, runInAction } from 'mobx';
import type { Http } from '../../platform/http';
import type { Platform } from '../../platform/platform';
import type { Access } from './access';
import { SwallowedRequest } from './errors';
import { originOf } from './servers';

/** An answer may take long, but a server that is there answers a plain question in this time. */
const patience = 2_500;
const afterBreak = 1_000;
const pause = 5_000;
/** An answer that outlived the loss comes soon after it. */
const afterReturn = 5_000;

/**
 * Whether the account's server can be reached, by all that comes from it. A slow or broken request is only a doubt: then
 * the server is asked whether it is there.
 */
export class CloudConnection {
  isLost = false;
  /** When something last came, as `Date.now()` tells it; 0 before. */
  lastHeard = 0;
  /** The same as `performance.now()` tells it, like all that is compared here: with the network, phones get their time. */
  private heardAt = 0;
  private offAt = 0;
  private question: AbortController | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Ends the requests whose answers are late, if nothing has come since either. */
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

  /** For any request; those to other servers say nothing of this one. */
  readonly http: Http = (request) =>
    originOf(request.url) === originOf(this.access.address) ? this.send(request) : this.device.http(request);

  /** For requests to the account's server, whichever of its names they use. */
  readonly send: Http = async (request) => {
    const sentAt = performance.now();
    let giveUp = () => {};
    const lost = new Promise<never>(
      (_, reject) => (giveUp = () => reject(new SwallowedRequest('Lost with the connection'))),
    );
    // A file may be long on its way, and itself be what keeps a plain question from getting through.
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

  /** Something has come that was asked for at that time. */
  hear(askedAt: number): void {
    // What was still on its way when the network went is no sign of life.
    if (this.isLost && askedAt < this.offAt) return;
    this.lastHeard = Date.now();
    this.heardAt = performance.now();
    // What was asked before has arrived, however long its answer takes.
    if (!this.isLost) return this.late.clear();
    const swallowed = [...this.late];
    setTimeout(() => swallowed.forEach((giveUp) => giveUp()), afterReturn);
    runInAction(() => (this.isLost = false));
  }

  /** The server may have gone, unless something has come since. */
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
