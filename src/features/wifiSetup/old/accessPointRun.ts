import { makeAutoObservable } from 'mobx';
import type { Lifecycle } from '../../../platform/lifecycle';
import type { PhoneWifi, WifiCredentials } from '../../../platform/wifi';
import { NetworkTransfer, isSystemNetwork } from '../accessPoint';
import { PhoneWatch } from '../phoneWatch';

const longestWait = 15;
const secondMs = 1000;
const firstPause = 500;

/** Sends the network to the controller, with a countdown for the user. */
export class AccessPointRun {
  secondsLeft = 0;
  /** Whether the phone was on a controller's network when the run began; undefined if the phone hides the name. */
  wasJoined: boolean | undefined = undefined;
  readonly transfer: NetworkTransfer;
  readonly watch: PhoneWatch;
  private countdown: ReturnType<typeof setInterval> | undefined;
  private startTimer: ReturnType<typeof setTimeout> | undefined;
  private endWatch = () => {};

  constructor(wifi: PhoneWifi, lifecycle: Lifecycle, credentials: WifiCredentials) {
    this.transfer = new NetworkTransfer(wifi, credentials);
    this.watch = new PhoneWatch(wifi, lifecycle, secondMs);
    makeAutoObservable<AccessPointRun, 'countdown' | 'startTimer' | 'endWatch'>(this, {
      transfer: false,
      watch: false,
      countdown: false,
      startTimer: false,
      endWatch: false,
    });
  }

  open(): void {
    this.endWatch = this.watch.start();
    this.start();
  }

  close(): void {
    this.endWatch();
    this.end();
  }

  /** Aborts an earlier run. */
  start(): void {
    this.end();
    this.wasJoined = undefined;
    this.secondsLeft = longestWait;
    this.countdown = setInterval(() => this.tick(), secondMs);
    // Gives the phone time to report its network.
    this.startTimer = setTimeout(() => this.begin(), firstPause);
  }

  /** Stops the countdown. The controller may be taking the network already, and its answer still counts. */
  cancel(): void {
    clearInterval(this.countdown);
    this.secondsLeft = 0;
  }

  get state(): 'done' | 'running' | 'failed' {
    if (this.transfer.result) return 'done';
    return this.secondsLeft > 0 && !this.transfer.failure ? 'running' : 'failed';
  }

  private end(): void {
    this.cancel();
    clearTimeout(this.startTimer);
    this.transfer.stop();
  }

  private begin(): void {
    const { network, joinedNetwork } = this.watch;
    if (network && network !== 'hidden') this.wasJoined = !!joinedNetwork && isSystemNetwork(joinedNetwork.ssid);
    void this.transfer.start();
  }

  private tick(): void {
    if (this.secondsLeft > 1) this.secondsLeft--;
    else this.cancel();
  }
}
