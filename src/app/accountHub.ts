import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { App } from '../core/app';
import type { Hub } from '../core/hub';

/** The services of the signed-in account: their code comes with the first page that needs them, they with each sign-in. */
export class AccountHub {
  current: Hub | undefined = undefined;
  private make: (() => Hub) | undefined;

  constructor(private readonly app: App) {
    makeAutoObservable<AccountHub, 'app' | 'make'>(this, { current: observableRef, app: false, make: false });
    reaction(
      () => app.session.counter,
      () => this.renew(),
    );
  }

  async load(): Promise<void> {
    if (this.make) return;
    const { Hub } = await import('../core/hub');
    this.make = () => new Hub(this.app);
    runInAction(() => this.renew());
  }

  private renew() {
    this.current?.close();
    this.current = this.app.session.state === 'signedIn' ? this.make?.() : undefined;
  }
}
