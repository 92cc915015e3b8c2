import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { App } from '../core/app';
import type { Hub } from '../core/hub';

/** The services of the signed-in account: their code comes with the first page that needs them, they with each sign-in. */
export class AccountHub {
  current: Hub | undefined = undefined;
  /** The latest: pages of an account that has left are drawn until they have slid away. */
  last: Hub | undefined = undefined;
  private make: (() => Hub) | undefined;

  constructor(private readonly app: App) {
    makeAutoObservable<AccountHub, 'app' | 'make'>(this, {
      current: observableRef,
      last: observableRef,
      app: false,
      make: false,
    });
    reaction(
      () => this.turn,
      () => this.renew(),
    );
  }

  async load(): Promise<void> {
    const { Hub } = await import('../core/hub');
    if (this.make) return;
    this.make = () => new Hub(this.app);
    runInAction(() => this.renew());
  }

  /** At the start they ask for the home while the texts are still on their way. */
  private get turn(): number | undefined {
    const { session, catalogs } = this.app;
    const isIn = session.state === 'signedIn' || (session.isLetIn && catalogs.active !== undefined);
    return isIn ? session.counter : undefined;
  }

  private renew() {
    this.current?.close();
    this.current = this.turn === undefined ? undefined : this.make?.();
    this.current?.open();
    this.last = this.current ?? this.last;
  }
}
