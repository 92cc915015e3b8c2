import { computed, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { historyLength, type HistoryTime } from '../../core/charts/old/oldHistory';
import type { JsonMap } from '../../core/json/json';
import { FilterPanel, notificationFilters } from '../../core/lists/filterPanels';
import { SystemsPager } from '../../core/lists/oldLists';
import { InvitationList, NewsList, notifiedObject, SentHistory } from '../../core/lists/oldNotifications';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import { SystemRecord } from '../../core/model/records/systems';

const lastDay: HistoryTime = { scale: 4 };

function windowOf(time: HistoryTime): { from: Date; to: Date } {
  if ('from' in time) return time;
  const to = new Date();
  return { from: new Date(to.getTime() - historyLength(time.scale)), to };
}

/** What the page of notifications shows, and by what it is filtered. */
export class NotificationLists {
  time = lastDay;
  readonly history: SentHistory;
  readonly news: NewsList;
  readonly invitations: InvitationList;
  readonly systems: SystemsPager;
  readonly filters = new FilterPanel<ObjectRecord>();
  private stopFollowing = () => {};

  constructor(oldCabinet: OldCabinetClient) {
    this.history = new SentHistory(oldCabinet, windowOf(lastDay));
    this.news = new NewsList(oldCabinet);
    this.invitations = new InvitationList(oldCabinet);
    this.systems = new SystemsPager(oldCabinet);
    makeObservable<NotificationLists, 'known'>(this, { time: observableRef, known: computed, sent: computed });
  }

  /** Each notification that the filters let through, with the object that it tells of. */
  get sent(): readonly { notification: JsonMap; about: ObjectRecord }[] {
    return this.history.items
      .map((notification) => ({ notification, about: notifiedObject(notification, this.known) }))
      .filter(({ about }) => this.filters.accepts(about));
  }

  open(): void {
    this.stopFollowing = reaction(
      () => this.known,
      (systems) => this.filters.setGroups(notificationFilters(systems)),
      { fireImmediately: true },
    );
    for (const list of [this.history, this.news, this.invitations, this.systems]) void list.refresh();
  }

  close(): void {
    this.stopFollowing();
    for (const list of [this.history, this.news, this.invitations, this.systems]) list.close();
  }

  setTime(time: HistoryTime): Promise<void> {
    runInAction(() => (this.time = time));
    return this.history.setQuery(windowOf(time));
  }

  /** All filters off, and all that they offer chosen again. */
  clearFilters(): void {
    runInAction(() =>
      this.filters.choices.forEach(({ cases }, group) => {
        this.filters.enable(group, false);
        cases.forEach((_, place) => this.filters.choose(group, place, true));
      }),
    );
  }

  private get known(): readonly SystemRecord[] {
    return this.systems.items.map((json) => new SystemRecord(json));
  }
}
