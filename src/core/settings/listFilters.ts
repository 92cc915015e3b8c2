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

/** Former names of filters and cases, which phones may have stored, with the current ones. */
const newNames = new Map([
  ['По системам', 'По контроллерам'],
  ['Системы', 'Контроллеры'],
  ['Чужие системы', 'Чужие контроллеры'],
  ['By system', 'By controller'],
  ['Systems', 'Controllers'],
  ['Systems of others', 'Controllers of others'],
]);

/** The stored filters of the old cabinet's two lists. A sign-out removes them. No method ever rejects. */
export class ListFilters {
  /** @param isOwn whether the phone's own user is signed in: for guests and visitors nothing is read or stored */
  constructor(
    private readonly preferences: Preferences,
    private readonly isOwn = () => true,
  ) {}

  /** Empty if nothing readable is stored. */
  async read(list: (typeof lists)[number]): Promise<StoredFilter[]> {
    if (!this.isOwn()) return [];
    const text = await attempt('filter load failed: ', () => this.preferences.readText(filterKey(list)));
    const storedFilters = parseStored(text ?? '[]');
    return Array.isArray(storedFilters) && storedFilters.every(isJsonMap) ? storedFilters.map(readFilter) : [];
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
 * Applies the stored choices to a list's own filters, by name; the others stay unchanged. If none of the chosen cases
 * exists any more, a filter would hide everything, so it is reset.
 */
export function withStoredChoices(filters: StoredFilter[], storedFilters: StoredFilter[]): StoredFilter[] {
  return filters.map((filter) => {
    const storedFilter = storedFilters.find(({ name }) => name === filter.name);
    if (!storedFilter) return filter;
    // Two cases with the same name each get their own value.
    const unusedCases = [...storedFilter.cases];
    const cases = filter.cases.map((one) => {
      const at = unusedCases.findIndex(({ name }) => name === one.name);
      return at < 0 ? one : unusedCases.splice(at, 1)[0]!;
    });
    const isChosen = ({ value }: { value: number | null }) => value === 1;
    if (unusedCases.some(isChosen) && !cases.some(isChosen)) return showingAll(filter);
    return { ...filter, cases, isEnabled: storedFilter.isEnabled };
  });
}

export const showingAll = (filter: StoredFilter): StoredFilter => ({
  ...filter,
  isEnabled: false,
  cases: filter.cases.map((one) => ({ ...one, value: 1 })),
});
