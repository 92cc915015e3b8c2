import { makeAutoObservable, runInAction } from 'mobx';
import { type AdminSession, adminFailureText, type AdminUser } from '../../core/auth/admin';
import type { Session } from '../../core/auth/session';
import type { Notices } from '../../core/notices';
import { Turns } from '../../core/turns';

/** The found users, and the actions in progress. */
export class AdminConsole {
  users: AdminUser[] = [];
  /** How many pages of results have loaded. */
  pageCount = 0;
  hasMore = false;
  isLoading = false;
  isSearched = false;
  readonly expandedIds = new Set<number>();
  /** Why the last search, or the last action on a user, failed. */
  error = '';
  /** The ids of the users whose account is being opened, or whose e-mail is being confirmed. */
  enteringId: number | undefined = undefined;
  confirmingId: number | undefined = undefined;
  isLeaving = false;
  /** Why the administrator couldn't sign out. */
  leaveError = '';
  private searchText = '';
  private readonly searches = new Turns();

  constructor(
    private readonly admin: AdminSession,
    private readonly session: Session,
    private readonly notices: Pick<Notices, 'show'>,
  ) {
    makeAutoObservable<AdminConsole, 'admin' | 'session' | 'notices' | 'searches'>(this, {
      admin: false,
      session: false,
      notices: false,
      searches: false,
    });
  }

  close(): void {
    this.searches.stop();
  }

  /** Whether an account is being opened or left. Nothing else can be done meanwhile. */
  get isBusy(): boolean {
    return this.isLeaving || this.enteringId !== undefined;
  }

  async search(text: string): Promise<void> {
    if (this.isBusy) return;
    this.searchText = text.trim();
    await this.refresh();
  }

  /** Repeats the last search, from its first page. */
  async refresh(): Promise<void> {
    if (this.isBusy) return;
    this.searches.stop();
    this.users = [];
    this.expandedIds.clear();
    this.pageCount = 0;
    this.hasMore = false;
    this.isLoading = false;
    this.isSearched = false;
    this.error = '';
    if (this.searchText) await this.loadMore();
  }

  async loadMore(): Promise<void> {
    if (this.isLoading || this.isBusy) return;
    const turn = this.searches.next();
    this.isLoading = true;
    this.isSearched = true;
    this.error = '';
    try {
      const { users, hasMore } = await this.admin.findUsers(this.searchText, this.pageCount + 1);
      if (turn.isOver) return;
      runInAction(() => {
        const knownIds = new Set(this.users.map(({ id }) => id));
        this.users.push(...users.filter(({ id }) => !knownIds.has(id)));
        this.pageCount++;
        this.hasMore = hasMore;
        this.isLoading = false;
      });
    } catch (failure) {
      if (turn.isOver && !isSessionEnd(failure)) return;
      runInAction(() => {
        this.isLoading = false;
        this.showError(failure);
      });
    }
  }

  toggle(id: number): void {
    if (!this.expandedIds.delete(id)) this.expandedIds.add(id);
  }

  async confirmEmail(user: AdminUser): Promise<void> {
    if (this.isBusy || this.confirmingId !== undefined) return;
    this.confirmingId = user.id;
    this.error = '';
    try {
      await this.admin.confirmEmail(user.id);
      runInAction(() => {
        // A search may have replaced the list meanwhile.
        for (const listedUser of this.users) if (listedUser.id === user.id) listedUser.isConfirmed = true;
      });
    } catch (failure) {
      this.showError(failure);
    } finally {
      runInAction(() => (this.confirmingId = undefined));
    }
  }

  /** Signs in to the user's account. Returns whether that worked; the caller then shows the home. */
  async enter(user: AdminUser): Promise<boolean> {
    if (this.isBusy) return false;
    this.enteringId = user.id;
    this.error = '';
    try {
      await this.session.enter(await this.admin.admissionTo(user));
      return true;
    } catch (failure) {
      runInAction(() => (this.enteringId = undefined));
      this.showError(failure);
      return false;
    }
  }

  /** Leaves a user's account for the console. */
  async returnToConsole(): Promise<void> {
    if (this.isBusy || this.session.state !== 'signedIn') return;
    this.isLeaving = true;
    await this.session.openConsole(this.admin.accountAddress);
  }

  async signOut(): Promise<void> {
    if (this.isBusy) return;
    this.isLeaving = true;
    this.leaveError = '';
    try {
      await this.admin.removeStored();
      await this.session.signOut('user');
    } catch (failure) {
      runInAction(() => {
        this.isLeaving = false;
        this.leaveError = adminFailureText(failure);
      });
    }
  }

  /** Shows a notice too if the session has ended, since that closes the console. */
  private showError(failure: unknown) {
    this.error = adminFailureText(failure);
    if (isSessionEnd(failure)) this.notices.show({ title: this.error, tone: 'error' });
  }
}

/** Whether the service has refused the administrator's session, which ends it. */
const isSessionEnd = (failure: unknown) => failure instanceof Error && 'status' in failure && failure.status === 401;
