import { compareShallow, compareStructural, computed, makeAutoObservable, reaction } from 'mobx';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { deviceSort, deviceSorting } from '../../core/lists/old/deviceSorting';
import { type FilterGroup as RecordGroup, FilterPanel } from '../../core/lists/old/filterPanel';
import { deviceFilters, programmeFilters } from '../../core/lists/old/objectFilters';
import { SystemsPager } from '../../core/lists/old/oldLists';
import { OldObjectList } from '../../core/lists/old/oldObjectList';
import { controllerNamesOf } from '../../core/model/controllerNames';
import type { ObjectRecord } from '../../core/model/records/objectRecord';
import type { SystemRecord } from '../../core/model/records/systems';
import type { ObjectHolder } from '../../core/objects/objectHolder';
import type { StoredFilter } from '../../core/settings/listFilters';
import { translate } from '../../core/texts/translate';
import type { FilterGroup, Filters } from '../../ui/choices/filters';
import type { SortOption } from '../../ui/choices/SortForm';

export type OldKind = 'devices' | 'programmes';

const kinds = {
  devices: { store: 'Devices', filters: deviceFilters },
  programmes: { store: 'Programms', filters: programmeFilters },
} as const;

/** A controller by its id, 'foreign' for those of other users, or 'all'. */
export type SystemChoice = number | 'foreign' | 'all';

/** A list of the old cabinet with its search, filters and order. */
export class ListView implements Filters {
  readonly list: OldObjectList;
  search = '';
  /** The filter by controller before the user tapped a controller; this one is stored. */
  private storedSystemFilter: StoredFilter | undefined;
  private storedFilters: readonly StoredFilter[] = [];
  private readonly filterPanel: FilterPanel<ObjectRecord>;
  private readonly systemsPager: SystemsPager;
  private disposers: (() => void)[] = [];

  constructor(
    readonly kind: OldKind,
    private readonly app: Pick<App, 'oldCabinet' | 'settings' | 'listFilters'>,
    private readonly hub: Pick<Hub, 'objects'> & { removal: Pick<Hub['removal'], 'onDeleted'> },
  ) {
    const { oldCabinet } = app;
    this.list = new OldObjectList({ oldCabinet, objects: hub.objects }, kind, { sort: this.sortKeys });
    this.systemsPager = new SystemsPager(oldCabinet);
    this.filterPanel = new FilterPanel(kinds[kind].filters([]).slice(0, -1));
    makeAutoObservable<
      ListView,
      'app' | 'hub' | 'filterPanel' | 'systemsPager' | 'disposers' | 'storedSystemFilter' | 'storedFilters'
    >(this, {
      // Compared shallowly: a reload without changes redraws no row.
      items: computed({ equals: compareShallow }),
      controllers: computed({ equals: compareStructural }),
      list: false,
      kind: false,
      app: false,
      hub: false,
      filterPanel: false,
      systemsPager: false,
      disposers: false,
      storedSystemFilter: false,
      storedFilters: false,
    });
  }

  open(): void {
    const { list, filterPanel } = this;
    this.disposers = [
      this.hub.removal.onDeleted((id) => list.drop([id])),
      reaction(
        () => [titlesOf(this.recordGroups), this.systemCases],
        () => filterPanel.setGroups(this.recordGroups),
        { equals: compareStructural },
      ),
    ];
    void list.refresh();
    void this.app.listFilters.read(kinds[this.kind].store).then((stored) => {
      this.storedFilters = stored;
      filterPanel.restore(stored);
    });
    void this.systemsPager.loadAll();
  }

  close(): void {
    for (const dispose of this.disposers) dispose();
    this.systemsPager.close();
    this.list.close();
  }

  /** Includes the controllers, since one may be new or gone. */
  async reload(): Promise<void> {
    await Promise.all([this.list.reload(), this.systemsPager.loadAll()]);
  }

  /** The controllers that aren't hidden. */
  get systems(): readonly SystemRecord[] {
    return this.allSystems.filter(({ isHidden }) => !isHidden);
  }

  /** The names of the controllers whose objects are listed, by their ids. */
  get controllers(): ReadonlyMap<number | undefined, string> {
    return controllerNamesOf(this.list.items.map(({ record }) => record));
  }

  get items(): readonly ObjectHolder[] {
    const { search, list, filterPanel } = this;
    const query = search.trim().toLowerCase();
    const isFound = ({ name, json }: ObjectRecord) =>
      [name, readJsonPath(['info', 'ident'], json, 'text'), readJsonPath(['ident'], json, 'text')].some((text) =>
        text?.toLowerCase().includes(query),
      );
    return list.items.filter(({ record }) => (!query || isFound(record)) && filterPanel.accepts(record));
  }

  get hasNoSystem(): boolean {
    return this.systemsPager.all?.length === 0;
  }

  /** Searches by name or serial number. */
  setSearch(text: string): void {
    this.search = text;
  }

  get isFiltered(): boolean {
    return this.filterPanel.choices.some(({ isEnabled }) => isEnabled);
  }

  /** The controllers that the user can choose by a tap; empty if there is only one. */
  get systemChoices(): readonly SystemChoice[] {
    if (!this.areSystemsKnown) return [];
    const systemIds = this.systems.map(({ systemId }) => systemId).filter((id) => id !== undefined);
    const hasForeign = this.list.items.some(({ record }) => this.isForeign(record));
    if (hasForeign) return ['all', ...systemIds, 'foreign'];
    return systemIds.length < 2 ? [] : ['all', ...systemIds];
  }

  /** The controller that is shown, or 'all'; undefined if the filters show several controllers. */
  get system(): SystemChoice | undefined {
    if (!this.areSystemsKnown) return 'all';
    const { isEnabled, cases } = this.filterPanel.choices.at(-1)!;
    if (!isEnabled) return 'all';
    const shown = this.systemCases.filter((_, at) => cases[at]?.value === 1);
    return shown.length === 1 ? shown[0] : undefined;
  }

  /** Shows only one controller, until the app is restarted. */
  showSystem(choice: SystemChoice): void {
    const { filterPanel, systemCases } = this;
    const groupIndex = filterPanel.choices.length - 1;
    this.storedSystemFilter ??= filterPanel.choices[groupIndex];
    filterPanel.enable(groupIndex, choice !== 'all');
    systemCases.forEach((systemCase, caseIndex) =>
      filterPanel.choose(groupIndex, caseIndex, choice === 'all' || systemCase === choice),
    );
  }

  get groups(): FilterGroup[] {
    return this.filterPanel.choices.map(({ name, cases, isEnabled }, groupIndex) => ({
      title: name,
      isEnabled,
      cases: cases.map((one) => ({ title: one.name, isOn: one.value === 1 })),
      isLong: this.isSystemGroup(groupIndex),
    }));
  }

  /** Applies the filters that the user has changed, and stores them. */
  filter(groups: readonly FilterGroup[]): void {
    groups.forEach((group, groupIndex) => {
      if (compareStructural(switchesOf(group), switchesOf(this.groups[groupIndex]!))) return;
      if (this.isSystemGroup(groupIndex)) this.storedSystemFilter = undefined;
      this.filterPanel.enable(groupIndex, group.isEnabled);
      group.cases.forEach(({ isOn }, place) => this.filterPanel.choose(groupIndex, place, isOn));
    });
    this.save();
  }

  reset(): void {
    this.storedSystemFilter = undefined;
    this.storedFilters = [];
    this.filterPanel.reset();
    this.save();
  }

  get sorting(): SortOption[] {
    const { current } = this.app.settings;
    if (this.kind === 'programmes')
      return [{ title: translate('Manual mode first'), isOn: current.programsSortByManualMode }];
    return deviceSorting.map(({ title, setting }) => ({ title: translate(title), isOn: current[setting] }));
  }

  async sortBy(options: readonly SortOption[]): Promise<void> {
    const isOn = (at: number) => options[at]?.isOn ?? false;
    await this.app.settings.change(
      this.kind === 'programmes'
        ? { programsSortByManualMode: isOn(0) }
        : Object.fromEntries(deviceSorting.map(({ setting }, at) => [setting, isOn(at)])),
    );
    await this.list.setSort(this.sortKeys);
  }

  private isSystemGroup(group: number): boolean {
    return this.areSystemsKnown && group === this.filterPanel.choices.length - 1;
  }

  /** The controllers that the cases of the last filter group stand for. */
  private get systemCases(): SystemChoice[] {
    return [...this.systems.map(({ systemId }) => systemId ?? -1), 'foreign'];
  }

  /** The sort order, by the cloud's names. */
  private get sortKeys(): string[] {
    const { current } = this.app.settings;
    if (this.kind === 'devices') return deviceSort(current);
    return current.programsSortByManualMode ? ['no_active'] : [];
  }

  /** Filters are stored by title, so in another language none applies until the user returns to the first one. */
  private get recordGroups(): RecordGroup<ObjectRecord>[] {
    const groups = kinds[this.kind].filters(this.systems);
    // Until the controllers have loaded, the last group would hide everything.
    return this.areSystemsKnown ? groups : groups.slice(0, -1);
  }

  private save() {
    const { choices } = this.filterPanel;
    const systems = this.storedFilters.find(({ name }) => name === translate('By System'));
    const { storedSystemFilter = this.areSystemsKnown ? undefined : systems } = this;
    const otherFilters = storedSystemFilter ? choices.filter(({ name }) => name !== storedSystemFilter.name) : choices;
    void this.app.listFilters.write(
      kinds[this.kind].store,
      storedSystemFilter ? [...otherFilters, storedSystemFilter] : [...otherFilters],
    );
  }

  private get areSystemsKnown(): boolean {
    return this.systemsPager.all !== undefined;
  }

  private get allSystems(): readonly SystemRecord[] {
    return this.systemsPager.all ?? [];
  }

  private isForeign({ systemId }: ObjectRecord): boolean {
    return !this.allSystems.some((system) => system.systemId === systemId);
  }
}

const titlesOf = (groups: readonly RecordGroup<ObjectRecord>[]) =>
  groups.map(({ name, cases }) => [name, ...cases.map((one) => one.name)]);
const switchesOf = ({ isEnabled, cases }: FilterGroup) => [isEnabled, ...cases.map(({ isOn }) => isOn)];
