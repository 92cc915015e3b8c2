import type { PagedList } from '../../core/lists/pagedList';

export interface FilterCase {
  title: string;
  isOn: boolean;
}

/** One question of a list's filter, such as the kinds of devices. */
export interface FilterGroup {
  title: string;
  cases: readonly FilterCase[];
  /** Whether the group hides anything; "All" is ticked while it doesn't. */
  isEnabled: boolean;
  /** It can be searched, and begins closed. */
  isLong?: boolean;
  /** Brings further cases, where they come in pages. */
  pages?: PagedList<unknown>;
}

/** The filters of one list. */
export interface Filters {
  readonly groups: readonly FilterGroup[];
  /** Something may be hidden. */
  readonly isFiltered: boolean;
  /** Takes what the user has changed. */
  filter(groups: readonly FilterGroup[]): void;
  /** Everything shows again. */
  reset(): void;
}

/** "All" ticks every case, or none. */
export function toggleAll(group: FilterGroup): FilterGroup {
  const isOn = group.isEnabled;
  return { ...group, isEnabled: !isOn, cases: group.cases.map((one) => ({ ...one, isOn })) };
}

/** Unticking a case unticks "All"; only "All" itself ticks it again. */
export function toggleCase(group: FilterGroup, changed: FilterCase): FilterGroup {
  return {
    ...group,
    isEnabled: group.isEnabled || changed.isOn,
    cases: group.cases.map((one) => (one === changed ? { ...one, isOn: !one.isOn } : one)),
  };
}

export function findCases(cases: readonly FilterCase[], text: string): readonly FilterCase[] {
  const wanted = text.toLowerCase();
  return wanted ? cases.filter(({ title }) => title.toLowerCase().includes(wanted)) : cases;
}
