/*
 * Broadcasts Wi-Fi credentials while a timer counts the seconds down, changing the protocol every
 * 15 seconds. An answer, a reported failure and the end of the time all go through `stop`, which
 * ends the timer and the current broadcast together. Pages follow `secondsLeft` and `answer`.
 */
import { makeAutoObservable, observableRef } from 'mobx';
import { fitsController } from '../../core/model/wifiCredentials';
import type { BroadcastProtocol, PhoneWifi, WifiCredentials } from '../../platform/wifi';

export interface ControllerAnswer {
  ip?: string;
  protocol: BroadcastProtocol;
}

export const protocolNames: Readonly<Record<BroadcastProtocol, string>> = { v1: 'EspTouch v1', v2: 'EspTouch V2' };

const protocols: readonly BroadcastProtocol[] = ['v1', 'v2'];
const protocolSeconds = 15;

/** Broadcasts a network to a controller, with both protocols in turn, until it answers or the time is up. */
export class Broadcast {
  /** 0 while nothing is being sent. */
  secondsLeft = 0;
  answer: ControllerAnswer | undefined = undefined;
  private timer: ReturnType<typeof setInterval> | undefined;
  /**
   * Does nothing at first, so `stop` can run before any broadcast has begun, as it does in the
   * first `start`.
   */
  private stopProtocol = () => {};

  constructor(
    private readonly wifi: PhoneWifi,
    private readonly credentials: WifiCredentials,
    private readonly seconds: number,
  ) {
    if (!fitsController(credentials)) throw new RangeError('Wi-Fi credentials violate firmware text limits');
    makeAutoObservable<Broadcast, 'timer' | 'stopProtocol' | 'wifi' | 'credentials' | 'seconds'>(this, {
      answer: observableRef,
      timer: false,
      stopProtocol: false,
      wifi: false,
      credentials: false,
      seconds: false,
    });
  }

  start(): void {
    this.stop();
    this.answer = undefined;
    this.secondsLeft = this.seconds;
    this.timer = setInterval(() => this.tick(), 1000);
    this.startProtocol();
  }

  stop(): void {
    clearInterval(this.timer);
    this.stopProtocol();
    this.secondsLeft = 0;
  }

  private tick(): void {
    // Stops at 1 instead of counting to 0, because `stop` itself sets the 0.
    if (this.secondsLeft <= 1) return this.stop();
    this.secondsLeft--;
    if ((this.seconds - this.secondsLeft) % protocolSeconds === 0) this.startProtocol();
  }

  private startProtocol(): void {
    this.stopProtocol();
    // With 25 seconds in all, the start gives round 0 and `v1`; at 10 seconds left, 15 have
    // passed, which gives round 1 and `v2`.
    const round = Math.floor((this.seconds - this.secondsLeft) / protocolSeconds);
    const protocol = protocols[round % protocols.length]!;
    this.stopProtocol = this.wifi.broadcast(this.credentials, protocol, {
      answer: (ip) => this.acceptAnswer({ ip, protocol }),
      failure: () => this.stop(),
    });
  }

  private acceptAnswer(answer: ControllerAnswer): void {
    // `stop` leaves `answer` alone; only `start` clears it, so the outcome outlasts the broadcast.
    this.stop();
    this.answer = answer;
  }
}
