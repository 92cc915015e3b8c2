import { makeAutoObservable, observableRef } from 'mobx';
import { fitsController } from '../../core/model/wifiCredentials';
import type { BroadcastProtocol, PhoneWifi, WifiCredentials } from '../../platform/wifi';

export interface ControllerAnswer {
  ip?: string;
  protocol: BroadcastProtocol;
}

export const protocolNames: Readonly<Record<BroadcastProtocol, string>> = { v1: 'EspTouch v1', v2: 'EspTouch V2' };

const protocols: readonly BroadcastProtocol[] = ['v1', 'v2'];
const turnSeconds = 15;

/** Tells a controller of a network through the air, with both protocols by turns, until it answers or the time is up. */
export class Broadcast {
  /** 0 while nothing is sent. */
  secondsLeft = 0;
  answer: ControllerAnswer | undefined = undefined;
  private timer: ReturnType<typeof setInterval> | undefined;
  private endTurn = () => {};

  constructor(
    private readonly wifi: PhoneWifi,
    private readonly credentials: WifiCredentials,
    private readonly seconds: number,
  ) {
    if (!fitsController(credentials)) throw new RangeError('Wi-Fi credentials violate firmware text limits');
    makeAutoObservable<Broadcast, 'timer' | 'endTurn' | 'wifi' | 'credentials' | 'seconds'>(this, {
      answer: observableRef,
      timer: false,
      endTurn: false,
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
    this.takeTurn();
  }

  stop(): void {
    clearInterval(this.timer);
    this.endTurn();
    this.secondsLeft = 0;
  }

  private tick(): void {
    if (this.secondsLeft <= 1) return this.stop();
    this.secondsLeft--;
    if ((this.seconds - this.secondsLeft) % turnSeconds === 0) this.takeTurn();
  }

  private takeTurn(): void {
    this.endTurn();
    const number = Math.floor((this.seconds - this.secondsLeft) / turnSeconds);
    const protocol = protocols[number % protocols.length]!;
    this.endTurn = this.wifi.broadcast(this.credentials, protocol, {
      answer: (ip) => this.take({ ip, protocol }),
      failure: () => this.stop(),
    });
  }

  private take(answer: ControllerAnswer): void {
    this.stop();
    this.answer = answer;
  }
}
