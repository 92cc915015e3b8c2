import { action, makeObservable, observableRef } from 'mobx';
import { showingAll, type StoredFilter, withStoredChoices } from '../../settings/listFilters';

/** Which of a group's cases a row has to match. */
type Rule =
  /** One that is chosen. */
  | 'chosen'
  /** One that is chosen, if any is. */
  | 'chosenOrAll'
  /** None that isn't chosen. */
  | 'notRefused';

export interface FilterCase<T> {
  name: string;
  accepts(row: T): boolean;
}

export interface FilterGroup<T> {
  /** The displayed name, under which the user's choices are stored too. */
  name: string;
  rule: Rule;
  cases: readonly FilterCase<T>[];
}

/** Filters for rows that are already loaded. At first no group is enabled, and all cases are chosen. */
export class FilterPanel<T> {
  /** The user's choices for each group and case, as they are stored. */
  choices: readonly StoredFilter[] = [];
  private groups: readonly FilterGroup<T>[] = [];
  private storedChoices: readonly StoredFilter[] = [];

  constructor(groups: readonly FilterGroup<T>[] = []) {
    makeObservable<FilterPanel<T>, 'groups'>(this, {
      choices: observableRef,
      groups: observableRef,
      setGroups: action,
      restore: action,
      enable: action,
      choose: action,
      reset: action,
    });
    this.setGroups(groups);
  }

  /** Earlier choices stay, even for cases that are added only now. */
  setGroups(groups: readonly FilterGroup<T>[]): void {
    const fresh = groups.map(({ name, cases }) => ({
      type: 'cases',
      name,
      cases: cases.map((one) => ({ name: one.name, value: 1 })),
      isEnabled: false,
    }));
    this.groups = groups;
    this.choices = withStoredChoices(withStoredChoices(fresh, [...this.storedChoices]), [...this.choices]);
  }

  restore(stored: readonly StoredFilter[]): void {
    this.storedChoices = stored;
    this.choices = withStoredChoices([...this.choices], [...stored]);
  }

  enable(groupIndex: number, isEnabled: boolean): void {
    this.changeChoice(groupIndex, { isEnabled });
  }

  choose(groupIndex: number, caseIndex: number, isChosen: boolean): void {
    const { cases } = this.choices[groupIndex]!;
    const changedCase = { ...cases[caseIndex]!, value: Number(isChosen) };
    this.changeChoice(groupIndex, { cases: cases.with(caseIndex, changedCase) });
  }

  /** Disables all groups, and chooses all cases again. */
  reset(): void {
    this.storedChoices = [];
    this.choices = this.choices.map(showingAll);
  }

  accepts(row: T): boolean {
    return this.groups.every((group, index) => isAccepted(row, group, this.choices[index]!));
  }

  private changeChoice(groupIndex: number, changes: Partial<StoredFilter>) {
    this.choices = this.choices.with(groupIndex, { ...this.choices[groupIndex]!, ...changes });
  }
}

/** Whether one group accepts a row. The user's choice has the group's cases in the same order. */
function isAccepted<T>(row: T, { rule, cases }: FilterGroup<T>, choice: StoredFilter): boolean {
  if (!choice.isEnabled) return true;
  const chosenCases = cases.filter((_, index) => choice.cases[index]!.value === 1);
  const matchingCases = cases.filter((one) => one.accepts(row));
  const isChosen = matchingCases.some((one) => chosenCases.includes(one));
  switch (rule) {
    case 'chosen':
      return isChosen;
    case 'chosenOrAll':
      return isChosen || !chosenCases.length;
    case 'notRefused':
      return matchingCases.every((one) => chosenCases.includes(one));
  }
}
