import { computed, makeObservable, observable, runInAction } from 'mobx';
import { tellRefusal } from '../../core/api/tellRefusal';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import type { TrustedUser } from '../../core/model/trustedUser';
import type { Notices } from '../../core/notices';
import type { TrustedUsersPage } from '../../core/sharing/oldSharing';

/** Null takes someone out. */
type Change = Partial<TrustedUser> | null;

/** Those whom an account of the old cabinet trusts, or who may use something of it. */
export class UserList extends PagedList<TrustedUser> {
  /** What the cloud hasn't agreed to yet, by the id of the user. */
  private readonly changes = observable.map<number, Change>({}, { deep: false });
  /** Where the next page begins. */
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

  /** Shows a change at once. After a failure the cloud's own list counts: some of it may have been done. */
  async change({ id }: TrustedUser, change: Change, send: () => Promise<void>): Promise<void> {
    runInAction(() => this.changes.set(id, change));
    try {
      await send();
      runInAction(() => this.keep(id, change));
    } catch (failure) {
      tellRefusal(this.notices, failure);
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
    // The rest has moved up in the cloud too.
    this.next -= before - this.items.length;
  }
}
