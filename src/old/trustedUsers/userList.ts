import { computed, makeObservable, observable, runInAction } from 'mobx';
import { showRefusal } from '../../core/api/showRefusal';
import type { App } from '../../core/app';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import type { TrustedUser } from '../../core/model/old/trustedUser';
import { Queue } from '../../core/settings/storing';
import type { TrustedUsersPage } from '../../core/sharing/old/oldSharing';

/** Null removes the user. */
type Change = Partial<TrustedUser> | null;

/** The trusted users of an account, or the users with access to an object or project. */
export class UserList extends PagedList<TrustedUser> {
  /** Optimistic changes that the cloud hasn't confirmed yet, by user id. */
  private readonly pendingChanges = observable.map<number, Change>({}, { deep: false });
  /** One change follows another: an earlier grant that reaches the cloud after a removal would undo it. */
  readonly requests = new Queue();
  /** The start of the next page. */
  private nextStart = 0;

  constructor(
    private readonly app: Pick<App, 'notices' | 'foreground'>,
    private readonly fetchUsers: (start: number) => Promise<TrustedUsersPage>,
  ) {
    super();
    makeObservable(this, { users: computed });
  }

  get users(): TrustedUser[] {
    return this.items.flatMap((user) => {
      const change = this.pendingChanges.get(user.id);
      return change === null ? [] : { ...user, ...change };
    });
  }

  /** Applies a change optimistically. After a failure, reloads the list: the cloud may have made part of the change. */
  async change({ id }: TrustedUser, change: Change, send: () => Promise<void>): Promise<void> {
    runInAction(() => this.pendingChanges.set(id, change));
    const { items } = this;
    // A change can wait for earlier ones, and take two requests: all are sent even if the app goes to the background.
    const endWork = this.app.foreground.keepActive();
    try {
      await this.requests.run(send);
      const hasListChanged = this.items !== items || !this.isAtRest;
      runInAction(() => this.applyChange(id, change));
      // A list that was requested earlier may lack the change, and one that has arrived meanwhile may be newer.
      if (hasListChanged) void this.refresh();
    } catch (failure) {
      showRefusal(this.app.notices, failure);
      void this.refresh();
    }
    endWork();
    runInAction(() => {
      if (this.pendingChanges.get(id) === change) this.pendingChanges.delete(id);
    });
  }

  protected async fetch({ page }: PageStart): Promise<Page<TrustedUser>> {
    const { users, next } = await this.fetchUsers(page === 1 ? 0 : this.nextStart);
    this.nextStart = next ?? 0;
    return { items: [...users], hasMore: next !== undefined };
  }

  private applyChange(id: number, change: Change) {
    if (change) {
      this.items = this.items.map((user) => (user.id === id ? { ...user, ...change } : user));
      return;
    }
    const remaining = this.items.filter((user) => user.id !== id);
    // The rest of the cloud's list has moved up too.
    this.nextStart -= this.items.length - remaining.length;
    this.items = remaining;
  }
}
