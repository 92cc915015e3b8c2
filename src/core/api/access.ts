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
  /** Grows with every change; answers to requests of an older epoch are stale. */
  epoch = 0;

  constructor() {
    makeAutoObservable(this);
  }

  /** Changes everything in one step; a no-op if nothing differs. */
  switchTo(changes: Partial<Connection>): void {
    const { cabinet = this.cabinet, address = this.address, token = this.token } = changes;
    if (cabinet === this.cabinet && address === this.address && token === this.token) return;
    this.cabinet = cabinet;
    this.address = address;
    this.token = token;
    this.epoch++;
  }

  /**
   * Rejects as soon as the account changes, without waiting for the answer: the caller then continues before another
   * account can be signed in, and never sends its next request in that account's name.
   */
  async whileInForce<T>(answer: Promise<T>): Promise<T> {
    const { epoch } = this;
    const epochChange = when(() => this.epoch !== epoch);
    const staleFailure = epochChange.then(() => {
      throw new StaleAnswer();
    });
    try {
      const value = await Promise.race([answer, staleFailure]);
      if (this.epoch !== epoch) throw new StaleAnswer();
      return value;
    } finally {
      epochChange.cancel();
    }
  }

  /** One line that tells the user why a call failed. */
  failureText(failure: unknown): string {
    return failureText(failure);
  }
}
