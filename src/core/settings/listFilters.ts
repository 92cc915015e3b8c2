import type { Preferences } from '../../platform/preferences';
import { isJsonMap, type Json } from '../json/json';
import { readJsonPath } from '../json/read';
import { attempt, parseStored } from './storing';

/** A filter of a list, as the user left it. */
export interface StoredFilter {
  type: string;
  name: string;
  cases: { name: string; value: number | null }[];
  isEnabled: boolean;
}

export const filterKey = (list: string) => `qelvo_filter_${list}`;

const lists = ['Devices', 'Programms'] as const;

/** What the app called some filters and cases when phones stored them, and what it calls them now. */
const newNames = new Map([
  ['По системам', 'По контроллерам'],
  ['Системы', 'Контроллеры'],
  ['Чужие системы', 'Чужие контроллеры'],
  ['By system', 'By controller'],
  ['Systems', 'Controllers'],
  ['Systems of others', 'Controllers of others'],
]);

/** The filters of the old cabinet's two lists. They name the user's controllers, and go with the account. Nothing here ever fails. */
export class ListFilters {
  /** @param isOwn whether the phone's own user is signed in: guests and visitors leave no filter, and find none */
  constructor(
    private readonly preferences: Preferences,
    private readonly isOwn = () => true,
  ) {}

  /** Empty when nothing readable is stored. */
  async read(list: (typeof lists)[number]): Promise<StoredFilter[]> {
    if (!this.isOwn()) return [];
    const text = await attempt('filter load failed: ', () => this.preferences.readText(filterKey(list)));
    const stored = parseStored(text ?? '[]');
    return Array.isArray(stored) && stored.every(isJsonMap) ? stored.map(readFilter) : [];
  }

  async clear(): Promise<void> {
    for (const list of lists) await attempt('filter removal failed: ', () => this.preferences.remove(filterKey(list)));
  }

  async write(list: (typeof lists)[number], filters: StoredFilter[]): Promise<void> {
    if (!this.isOwn()) return;
    const stored = filters.map(({ type, name, cases, isEnabled }) => ({
      type,
      name,
      cases: cases.map((one) => ({ case_name: one.name, case_value: one.value })),
      filterEnabled: isEnabled,
    }));
    await attempt('filter save failed: ', () => this.preferences.write(filterKey(list), JSON.stringify(stored)));
  }
}

function readName(key: string, stored: Json): string {
  const name = readJsonPath([key], stored, 'text') ?? '';
  return newNames.get(name) ?? name;
}

function readFilter(stored: Json): StoredFilter {
  return {
    type: readJsonPath(['type'], stored, 'text') ?? '',
    name: readName('name', stored),
    cases: (readJsonPath(['cases'], stored, 'list') ?? []).map((one) => ({
      name: readName('case_name', one),
      value: readJsonPath(['case_value'], one, 'integer') ?? null,
    })),
    isEnabled: readJsonPath(['filterEnabled'], stored, 'boolean') ?? false,
  };
}

/**
 * The list's own filters with the stored choices, found by name; what isn't stored stays as it is. A filter that shows
 * only what is gone would hide everything, so it shows all again.
 */
export function withStoredChoices(filters: StoredFilter[], stored: StoredFilter[]): StoredFilter[] {
  return filters.map((filter) => {
    const found = stored.find(({ name }) => name === filter.name);
    if (!found) return filter;
    // Of two cases with the same name each takes its own.
    const gone = [...found.cases];
    const cases = filter.cases.map((one) => {
      const at = gone.findIndex(({ name }) => name === one.name);
      return at < 0 ? one : gone.splice(at, 1)[0]!;
    });
    const isChosen = ({ value }: { value: number | null }) => value === 1;
    if (gone.some(isChosen) && !cases.some(isChosen)) return showingAll(filter);
    return { ...filter, cases, isEnabled: found.isEnabled };
  });
}

export const showingAll = (filter: StoredFilter): StoredFilter => ({
  ...filter,
  isEnabled: false,
  cases: filter.cases.map((one) => ({ ...one, value: 1 })),
});
