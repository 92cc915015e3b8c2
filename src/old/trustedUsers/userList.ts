import { computed, makeObservable, observable, runInAction } from 'mobx';
import { tellRefusal } from '../../core/api/tellRefusal';
import { PagedList } from '../../core/lists/pagedList';
import type { TrustedUser } from '../../core/model/trustedUser';
import type { Notices } from '../../core/notices';
import type { TrustedUsersPage } from '../../core/sharing/oldSharing';

/** Null takes someone out. */
type Change = Partial<TrustedUser> | null;

/** Those whom an account of the old cabinet trusts, or who may use something of it. */
export class UserList extends PagedList<TrustedUser> {
  /** What the cloud hasn't agreed to yet, by the id of the user. */
  private readonly changes = observable.map<number, Change>({}, { deep: false });
  private readonly place: { next: number };

  constructor(
    private readonly notices: Notices,
    fetch: (start: number) => Promise<TrustedUsersPage>,
  ) {
    const place = { next: 0 };
    super(async ({ page }) => {
      const { users, next } = await fetch(page === 1 ? 0 : place.next);
      place.next = next ?? 0;
      return { items: [...users], hasMore: next !== undefined };
    });
    this.place = place;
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

  private keep(id: number, change: Change) {
    const before = this.items.length;
    this.items = this.items.flatMap((user) => {
      if (user.id !== id) return user;
      return change ? { ...user, ...change } : [];
    });
    // The rest has moved up in the cloud too.
    this.place.next -= before - this.items.length;
  }
}
