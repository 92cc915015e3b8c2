import { action, computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import type { OldCabinetClient } from '../../core/api/oldCabinet';
import { historyLength, type HistoryTime } from '../../core/charts/old/oldHistory';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { FilterPanel } from '../../core/lists/old/filterPanel';
import { isSystemFilter, notificationFilters } from '../../core/lists/old/objectFilters';
import { SystemsPager } from '../../core/lists/old/oldLists';
import { InvitationList, NewsList, notifiedObject, SentHistory } from '../../core/lists/old/oldNotifications';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { FilterGroup, Filters } from '../../ui/choices/filters';

/** "1 day", as an index of `intervalPresets`. */
const dayScale = 4;
export const lastDay: HistoryTime = { scale: dayScale };

function periodOf(time: HistoryTime): { from: Date; to: Date } {
  if ('from' in time) return time;
  const to = new Date();
  return { from: new Date(to.getTime() - historyLength(time.scale)), to };
}

/** The lists of the notifications page, with their period and filters. */
export class NotificationLists implements Filters {
  time = lastDay;
  search = '';
  readonly history: SentHistory;
  readonly news: NewsList;
  readonly invitations: InvitationList;
  readonly systems: SystemsPager;
  private readonly filterPanel = new FilterPanel<ObjectRecord>();
  private stopFollowing = () => {};

  constructor(oldCabinet: OldCabinetClient) {
    this.history = new SentHistory(oldCabinet, periodOf(lastDay));
    this.news = new NewsList(oldCabinet);
    this.invitations = new InvitationList(oldCabinet);
    this.systems = new SystemsPager(oldCabinet);
    makeObservable(this, { time: observableRef, search: observable, setSearch: action, sent: computed });
  }

  setSearch(text: string): void {
    this.search = text.trim().toLowerCase();
  }

  /** Whether one of a row's texts contains the searched one. */
  finds(...texts: (string | undefined)[]): boolean {
    return texts.some((text) => text?.toLowerCase().includes(this.search)) || !this.search;
  }

  /** The notifications that pass the search and the filters, each with the object that it is about. */
  get sent(): readonly { notification: JsonMap; object: ObjectRecord }[] {
    return this.history.items
      .map((notification) => ({ notification, object: notifiedObject(notification, this.systems.items) }))
      .filter(({ notification, object }) => {
        const text = readJsonPath(['text'], notification, 'text');
        return this.finds(text, object.name, object.systemName) && this.filterPanel.accepts(object);
      });
  }

  open(): void {
    this.stopFollowing = reaction(
      () => this.systems.items,
      (systems) => this.filterPanel.setGroups(notificationFilters(systems)),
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
    return this.history.setQuery(periodOf(time));
  }

  /** Loads the notifications of the period again, up to the current time. */
  refreshSent(): Promise<void> {
    return this.history.refreshWith(periodOf(this.time));
  }

  /** Called when the page is shown again: moves the end of the period to the current time. */
  renew(): void {
    this.history.renew(periodOf(this.time));
    for (const list of [this.news, this.invitations]) list.renew();
  }

  get isFiltered(): boolean {
    return this.filterPanel.choices.some(({ isEnabled }) => isEnabled);
  }

  /** Controllers are loaded page by page. */
  get groups(): FilterGroup[] {
    const { filterPanel, systems } = this;
    return filterPanel.choices.map((filter) => ({
      title: filter.name,
      isEnabled: filter.isEnabled,
      cases: filter.cases.map((one) => ({ title: one.name, isOn: one.value === 1 })),
      isLong: isSystemFilter(filter),
      pages: isSystemFilter(filter) ? systems : undefined,
    }));
  }

  filter(groups: readonly FilterGroup[]): void {
    const { filterPanel } = this;
    runInAction(() =>
      groups.forEach(({ isEnabled, cases }, group) => {
        filterPanel.enable(group, isEnabled);
        cases.forEach(({ isOn }, place) => filterPanel.choose(group, place, isOn));
      }),
    );
  }

  reset(): void {
    this.filterPanel.reset();
  }
}
