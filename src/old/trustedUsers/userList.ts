import { computed, makeObservable, observable, runInAction } from 'mobx';
import { showRefusal } from '../../core/api/showRefusal';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import type { TrustedUser } from '../../core/model/trustedUser';
import type { Notices } from '../../core/notices';
import type { TrustedUsersPage } from '../../core/sharing/oldSharing';

/** Null removes the user. */
type Change = Partial<TrustedUser> | null;

/** The trusted users of an account, or the users with access to an object or project. */
export class UserList extends PagedList<TrustedUser> {
  /** Optimistic changes that the cloud hasn't confirmed yet, by user id. */
  private readonly changes = observable.map<number, Change>({}, { deep: false });
  /** The start of the next page. */
  private next = 0;

  constructor(
    private readonly notices: Notices,
    private readonly usersFrom: (start: number) => Promise<TrustedUsersPage>,
  ) {
    super();
    makeObservable(this, { users: computed });
  }

  get users(): TrustedUser[] {
    return this.items.flatMap((user) => {
      const change = this.changes.get(user.id);
      return change === null ? [] : { ...user, ...change };
    });
  }

  /** Applies a change optimistically. After a failure, reloads the list: the cloud may have made part of the change. */
  async change({ id }: TrustedUser, change: Change, send: () => Promise<void>): Promise<void> {
    runInAction(() => this.changes.set(id, change));
    try {
      await send();
      runInAction(() => this.keep(id, change));
    } catch (failure) {
      showRefusal(this.notices, failure);
      void this.refresh();
    }
    runInAction(() => {
      if (this.changes.get(id) === change) this.changes.delete(id);
    });
  }

  protected async fetch({ page }: PageStart): Promise<Page<TrustedUser>> {
    const { users, next } = await this.usersFrom(page === 1 ? 0 : this.next);
    this.next = next ?? 0;
    return { items: [...users], hasMore: next !== undefined };
  }

  private keep(id: number, change: Change) {
    const before = this.items.length;
    this.items = this.items.flatMap((user) => {
      if (user.id !== id) return user;
      return change ? { ...user, ...change } : [];
    });
    // The rest of the cloud's list has moved up too.
    this.next -= before - this.items.length;
  }
}
