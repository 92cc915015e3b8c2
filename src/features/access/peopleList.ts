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
    // An answer that the user gave before the page was opened may still be in flight.
    void this.hub.sharing.settled.then(() => this.people.renew());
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
    let failureMessage: string | undefined;
    await this.selection.run(async (selectedPeople) => {
      const refusals = await this.sendAnswers(selectedPeople, answer);
      const refusedPeople = refusals.map(({ person }) => person);
      if (refusals.length && !refusals.some(({ failure }) => failure instanceof StaleAnswer)) {
        const countText = translate('Friends batch failed', refusals.length, selectedPeople.length);
        failureMessage = `${countText} ${commandFailureText(refusals[0]!.failure)}`;
      }
      await this.reload();
      await this.reselect(refusedPeople);
      runInAction(() => (this.selection.error = failureMessage));
      return refusedPeople;
    }, commandFailureText);
    // Shown as a notice if the reload has removed these people from the list.
    if (failureMessage && !this.selection.isOn) this.notices.show({ title: failureMessage, tone: 'error' });
  }

  /** Sends one answer to several people. Resolves to the people for whom it failed, each with the failure. */
  private async sendAnswers(persons: readonly Person[], answer: PeopleAnswer) {
    const { kind } = this.people.query;
    const outcomes = persons.map(async (person) => {
      try {
        await this.hub.sharing.answer(kind, person.id, answer);
      } catch (failure) {
        return { person, failure };
      }
    });
    return (await Promise.all(outcomes)).filter((refusal) => refusal !== undefined);
  }

  /** Selects people again after a reload, which only keeps the first page: loads the others until all are found. */
  private async reselect(persons: readonly Person[]): Promise<void> {
    const { people, selection } = this;
    const ids = new Set(persons.map(({ id }) => id));
    const listedPeople = () => people.people.filter(({ id }) => ids.has(id));
    let itemsBefore: readonly Person[] | undefined;
    while (listedPeople().length < ids.size && people.items !== itemsBefore) {
      itemsBefore = people.items;
      await people.loadMore();
    }
    for (const person of listedPeople()) selection.begin(person);
  }

  close(): void {
    this.selection.close();
    this.people.close();
  }
}
