import { makeAutoObservable, when } from 'mobx';
import { StaleAnswer } from '../turns';
import { failureText } from './errorTexts';

export interface Connection {
  cabinet: 'old' | 'new';
  address: string;
  token: string;
}

/** Which cabinet the app talks to, at which address and with which token. */
export class Access {
  cabinet: 'old' | 'new' = 'old';
  address = '';
  token = '';
  /** Grows with every change; what was asked under an older epoch comes too late. */
  epoch = 0;

  constructor() {
    makeAutoObservable(this);
  }

  /** Changes all in one step; nothing happens when nothing changes. */
  switchTo(to: Partial<Connection>): void {
    const { cabinet = this.cabinet, address = this.address, token = this.token } = to;
    if (cabinet === this.cabinet && address === this.address && token === this.token) return;
    this.cabinet = cabinet;
    this.address = address;
    this.token = token;
    this.epoch++;
  }

  /**
   * What was asked for an account ends with it, and not once an answer comes: whoever waits goes on before anybody else
   * can be signed in, so that the next step never goes out in another's name.
   */
  async whileInForce<T>(answer: Promise<T>): Promise<T> {
    const { epoch } = this;
    const left = when(() => this.epoch !== epoch);
    const stale = left.then(() => {
      throw new StaleAnswer();
    });
    try {
      const value = await Promise.race([answer, stale]);
      if (this.epoch !== epoch) throw new StaleAnswer();
      return value;
    } finally {
      left.cancel();
    }
  }

  /** One line that tells the user why a call failed. */
  failureText(failure: unknown): string {
    return failureText(failure);
  }
}
