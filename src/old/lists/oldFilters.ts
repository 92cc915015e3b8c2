import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { type FilterGroup as RecordGroup, FilterPanel } from '../../core/lists/old/filterPanel';
import { deviceFilters, isSystemFilter, programmeFilters } from '../../core/lists/old/objectFilters';
import type { SystemsPager } from '../../core/lists/old/oldLists';
import type { OldObjectList } from '../../core/lists/old/oldObjectList';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { SystemRecord } from '../../core/model/old/records/systems';
import type { ListFilters, StoredFilter } from '../../core/settings/listFilters';
import type { FilterGroup, Filters } from '../../ui/choices/filters';

const lists = {
  devices: { store: 'Devices', filters: deviceFilters },
  programmes: { store: 'Programms', filters: programmeFilters },
} as const;

/** A controller by its id, 'foreign' for those of other users, or 'all'. */
export type SystemChoice = number | 'foreign' | 'all';

/** The filters of a list of the old cabinet. The phone stores them, except for a controller that the user has tapped. */
export class OldFilters implements Filters {
  private readonly panel: FilterPanel<ObjectRecord>;
  private storedFilters: readonly StoredFilter[] = [];
  /** The filter by controller before the user tapped a controller; stored instead of the current one. */
  private filterBeforeTap: StoredFilter | undefined;
  private stopFollowing = () => {};

  constructor(
    private readonly kind: keyof typeof lists,
    private readonly storage: ListFilters,
    private readonly list: OldObjectList,
    private readonly systemsPager: SystemsPager,
  ) {
    this.panel = new FilterPanel(this.recordGroups);
    makeAutoObservable<
      OldFilters,
      'panel' | 'storedFilters' | 'filterBeforeTap' | 'stopFollowing' | 'kind' | 'storage' | 'list' | 'systemsPager'
    >(this, {
      panel: false,
      storedFilters: false,
      filterBeforeTap: false,
      stopFollowing: false,
      kind: false,
      storage: false,
      list: false,
      systemsPager: false,
      // Called for each row.
      accepts: false,
    });
  }

  open(): void {
    this.stopFollowing = reaction(
      () => [titlesOf(this.recordGroups), this.systemCases],
      () => this.panel.setGroups(this.recordGroups),
      { equals: compareStructural },
    );
    void this.storage.read(lists[this.kind].store).then((stored) => {
      this.storedFilters = stored;
      this.panel.restore(stored);
    });
  }

  close(): void {
    this.stopFollowing();
  }

  accepts(record: ObjectRecord): boolean {
    return this.panel.accepts(record);
  }

  get isFiltered(): boolean {
    return this.panel.choices.some(({ isEnabled }) => isEnabled);
  }

  get groups(): FilterGroup[] {
    return this.panel.choices.map((filter) => ({
      title: filter.name,
      isEnabled: filter.isEnabled,
      cases: filter.cases.map((one) => ({ title: one.name, isOn: one.value === 1 })),
      isLong: isSystemFilter(filter),
    }));
  }

  /** Applies the filters that the user has changed, and stores them. */
  filter(groups: readonly FilterGroup[]): void {
    groups.forEach((group, index) => {
      if (compareStructural(switchesOf(group), switchesOf(this.groups[index]!))) return;
      if (isSystemFilter(this.panel.choices[index]!)) this.filterBeforeTap = undefined;
      this.panel.enable(index, group.isEnabled);
      group.cases.forEach(({ isOn }, caseIndex) => this.panel.choose(index, caseIndex, isOn));
    });
    this.save();
  }

  reset(): void {
    this.filterBeforeTap = undefined;
    this.storedFilters = [];
    this.panel.reset();
    this.save();
  }

  /** The controllers that aren't hidden. */
  get systems(): readonly SystemRecord[] {
    return (this.systemsPager.all ?? []).filter(({ isHidden }) => !isHidden);
  }

  /** The controllers that the user can choose by a tap; empty if there is only one. */
  get systemChoices(): readonly SystemChoice[] {
    const { all: allSystems } = this.systemsPager;
    if (!allSystems) return [];
    const systemIds = this.systems.map(({ systemId }) => systemId).filter((id) => id !== undefined);
    const isForeign = ({ systemId }: ObjectRecord) => !allSystems.some((system) => system.systemId === systemId);
    if (this.list.items.some(({ record }) => isForeign(record))) return ['all', ...systemIds, 'foreign'];
    return systemIds.length < 2 ? [] : ['all', ...systemIds];
  }

  /** The controller that is shown, or 'all'; undefined if the filters show several controllers. */
  get system(): SystemChoice | undefined {
    const filter = this.panel.choices.find(isSystemFilter);
    if (!filter?.isEnabled) return 'all';
    const shown = this.systemCases.filter((_, index) => filter.cases[index]?.value === 1);
    return shown.length === 1 ? shown[0] : undefined;
  }

  /** Shows only one controller, until the app is restarted. */
  showSystem(choice: SystemChoice): void {
    const { panel } = this;
    const filterIndex = panel.choices.findIndex(isSystemFilter);
    this.filterBeforeTap ??= panel.choices[filterIndex];
    panel.enable(filterIndex, choice !== 'all');
    this.systemCases.forEach((systemCase, caseIndex) =>
      panel.choose(filterIndex, caseIndex, choice === 'all' || systemCase === choice),
    );
  }

  /** The controllers that the cases of the filter by controller stand for. */
  private get systemCases(): (SystemChoice | undefined)[] {
    return [...this.systems.map(({ systemId }) => systemId), 'foreign'];
  }

  /** Filters are stored by title, so in another language none applies until the user returns to the first one. */
  private get recordGroups(): RecordGroup<ObjectRecord>[] {
    const groups = lists[this.kind].filters(this.systems);
    // Until the controllers have loaded, the filter by controller would hide everything.
    return this.systemsPager.all ? groups : groups.filter((group) => !isSystemFilter(group));
  }

  private save() {
    const { choices } = this.panel;
    const otherFilters = choices.filter((filter) => !isSystemFilter(filter));
    // Until the controllers have loaded, only the stored filters contain the one by controller.
    const systemFilter = this.filterBeforeTap ?? [...choices, ...this.storedFilters].find(isSystemFilter);
    void this.storage.write(lists[this.kind].store, systemFilter ? [...otherFilters, systemFilter] : otherFilters);
  }
}

const titlesOf = (groups: readonly RecordGroup<ObjectRecord>[]) =>
  groups.map(({ name, cases }) => [name, ...cases.map((one) => one.name)]);
const switchesOf = ({ isEnabled, cases }: FilterGroup) => [isEnabled, ...cases.map(({ isOn }) => isOn)];
