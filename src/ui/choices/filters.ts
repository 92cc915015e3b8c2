import type { PagedList } from '../../core/lists/pagedList';

export interface FilterCase {
  title: string;
  isOn: boolean;
}

/** One group of a list's filters, such as the kinds of devices. */
export interface FilterGroup {
  title: string;
  cases: readonly FilterCase[];
  /** Whether the group may hide rows; while it doesn't, "All" is ticked. */
  isEnabled: boolean;
  /** Can be searched, and starts collapsed. */
  isLong?: boolean;
  /** Loads further cases, if they come in pages. */
  pages?: PagedList<unknown>;
}

export interface Filters {
  readonly groups: readonly FilterGroup[];
  /** Whether any group may hide rows. */
  readonly isFiltered: boolean;
  /** Applies the user's changes. */
  filter(groups: readonly FilterGroup[]): void;
  reset(): void;
}

/** Toggles "All", which ticks every case or none. */
export function toggleAll(group: FilterGroup): FilterGroup {
  const ticksAll = group.isEnabled;
  return { ...group, isEnabled: !ticksAll, cases: group.cases.map((one) => ({ ...one, isOn: ticksAll })) };
}

/** Toggles a case. Unticking one unticks "All", which only "All" itself ticks again. */
export function toggleCase(group: FilterGroup, toggledCase: FilterCase): FilterGroup {
  return {
    ...group,
    isEnabled: group.isEnabled || toggledCase.isOn,
    cases: group.cases.map((one) => (one === toggledCase ? { ...one, isOn: !one.isOn } : one)),
  };
}

export function findCases(cases: readonly FilterCase[], text: string): readonly FilterCase[] {
  const searchText = text.toLowerCase();
  return searchText ? cases.filter(({ title }) => title.toLowerCase().includes(searchText)) : cases;
}
