import { runInAction } from 'mobx';
import type { Hub } from '../../core/hub';
import type { Notices } from '../../core/notices';
import { commandFailureText } from '../../core/objects/commandResults';
import { People, type PeopleQuery, type Person } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { translate } from '../../core/texts/translate';
import { StaleAnswer } from '../../core/turns';
import { Selection } from '../../ui/lists/selection';

/** The listed friends or technicians, and those that the user has selected to answer together. */
export class PeopleList {
  readonly people: People;
  readonly selection: Selection<Person>;

  constructor(
    private readonly hub: Pick<Hub, 'lists' | 'sharing' | 'accountFeed'>,
    private readonly notices: Notices,
  ) {
    const { newCabinet, foreground } = hub.lists.services;
    this.people = new People(newCabinet, { kind: 'friends', status: 'accepted' }, foreground);
    this.selection = new Selection(() => this.people.people);
  }

  open(): void {
    void this.refresh();
  }

  async refresh(): Promise<void> {
    if (this.selection.isBusy) return;
    this.selection.leave();
    await this.reload();
  }

  /** Also reloads the number of pending requests. People stay selected if they are still listed. */
  async reload(): Promise<void> {
    await Promise.all([this.people.refresh(), this.hub.accountFeed.refreshAccess()]);
  }

  setQuery(changes: Partial<PeopleQuery>): void {
    this.selection.leave();
    void this.people.setQuery(changes);
  }

  /** Answers all selected people. Those for whom the cloud refuses stay selected. */
  async answerAll(answer: PeopleAnswer): Promise<void> {
    const { kind } = this.people.query;
    let failureMessage: string | undefined;
    await this.selection.run(async (selectedPeople) => {
      const results = await Promise.allSettled(
        selectedPeople.map(({ id }) => this.hub.sharing.answer(kind, id, answer)),
      );
      const failures = results.filter((result) => result.status === 'rejected').map((result): unknown => result.reason);
      if (failures.length && !failures.some((failure) => failure instanceof StaleAnswer))
        failureMessage = `${translate('Friends batch failed', failures.length, selectedPeople.length)} ${commandFailureText(failures[0])}`;
      const refusedPeople = selectedPeople.filter((_person, at) => results[at]?.status === 'rejected');
      await this.people.refresh();
      await this.reselect(refusedPeople);
      runInAction(() => (this.selection.error = failureMessage));
      return refusedPeople;
    }, commandFailureText);
    // Shown as a notice if the reload has removed these people from the list.
    if (failureMessage && !this.selection.isOn) this.notices.show({ title: failureMessage, tone: 'error' });
  }

  /** Selects people again after a reload, which only keeps the first page: loads the others until all are found. */
  private async reselect(persons: readonly Person[]): Promise<void> {
    const { people, selection } = this;
    const ids = new Set(persons.map(({ id }) => id));
    const listedPeople = people.people.filter(({ id }) => ids.has(id));
    const { items: itemsBefore } = people;
    if (listedPeople.length < ids.size) await people.loadMore();
    if (people.items !== itemsBefore) return this.reselect(persons);
    for (const person of listedPeople) selection.begin(person);
  }

  close(): void {
    this.selection.close();
    this.people.close();
  }
}
