import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { App } from '../core/app';
import type { Hub } from '../core/hub';

/** The services of the signed-in account: their code comes with the first page that needs them, they with each sign-in. */
export class AccountHub {
  current: Hub | undefined = undefined;
  private make: (() => Hub) | undefined;

  constructor(private readonly app: App) {
    const { session } = app;
    makeAutoObservable<AccountHub, 'app' | 'make'>(this, { current: observableRef, app: false, make: false });
    reaction(
      () => (session.state === 'signedIn' ? session.counter : undefined),
      () => this.renew(),
    );
  }

  async load(): Promise<void> {
    const { Hub } = await import('../core/hub');
    if (this.make) return;
    this.make = () => new Hub(this.app);
    runInAction(() => this.renew());
  }

  private renew() {
    this.current?.close();
    this.current = this.app.session.state === 'signedIn' ? this.make?.() : undefined;
  }
}
