import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import type { App } from '../core/app';
import type { Hub } from '../core/hub';

/** The services of the signed-in account. Their code is lazy-loaded; each sign-in creates new ones. */
export class AccountHub {
  current: Hub | undefined = undefined;
  /** The latest services: pages of a signed-out account are drawn until they have slid away. */
  last: Hub | undefined = undefined;
  private createHub: (() => Hub) | undefined;

  constructor(private readonly app: App) {
    makeAutoObservable<AccountHub, 'app' | 'createHub'>(this, {
      current: observableRef,
      last: observableRef,
      app: false,
      createHub: false,
    });
    reaction(
      () => this.activeSession,
      () => this.replaceHub(),
    );
  }

  async load(): Promise<void> {
    const { Hub } = await import('../core/hub');
    if (this.createHub) return;
    this.createHub = () => new Hub(this.app);
    runInAction(() => this.replaceHub());
  }

  /** The session that needs services. At the start they request the home while the texts still load. */
  private get activeSession(): number | undefined {
    const { session, catalogs } = this.app;
    const needsServices = session.state === 'signedIn' || (session.isLetIn && catalogs.active !== undefined);
    return needsServices ? session.counter : undefined;
  }

  private replaceHub() {
    this.current?.close();
    this.current = this.activeSession === undefined ? undefined : this.createHub?.();
    this.current?.open();
    this.last = this.current ?? this.last;
  }
}
