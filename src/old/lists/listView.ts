import { compareShallow, compareStructural, computed, makeAutoObservable } from 'mobx';
import type { App } from '../../core/app';
import type { Hub } from '../../core/hub';
import { readJsonPath } from '../../core/json/read';
import { deviceSort, deviceSorting } from '../../core/lists/old/deviceSorting';
import { SystemsPager } from '../../core/lists/old/oldLists';
import { OldObjectList } from '../../core/lists/old/oldObjectList';
import { controllerNamesOf } from '../../core/model/old/controllerNames';
import type { ObjectRecord } from '../../core/model/old/records/objectRecord';
import type { ObjectHolder } from '../../core/objects/old/objectHolder';
import type { AppSettings } from '../../core/settings/appSettings';
import { translate } from '../../core/texts/translate';
import type { SortOption } from '../../ui/choices/SortForm';
import { OldFilters } from './oldFilters';

export type OldKind = 'devices' | 'programmes';

/** The switches that sort each list, and the cloud's sort keys for them. */
const sortings = {
  devices: { switches: deviceSorting, keysOf: deviceSort },
  programmes: {
    switches: [{ title: 'Manual mode first', setting: 'programsSortByManualMode' }],
    keysOf: ({ programsSortByManualMode: isOn }: AppSettings) => (isOn ? ['no_active'] : []),
  },
} as const;

/** A list of the old cabinet with its search, filters and order. */
export class ListView {
  readonly list: OldObjectList;
  readonly filters: OldFilters;
  search = '';
  private readonly systemsPager: SystemsPager;
  private stopListening = () => {};

  constructor(
    readonly kind: OldKind,
    private readonly app: Pick<App, 'oldCabinet' | 'settings' | 'listFilters'>,
    private readonly hub: Pick<Hub, 'objects'> & { removal: Pick<Hub['removal'], 'onDeleted'> },
  ) {
    const { oldCabinet, listFilters } = app;
    this.list = new OldObjectList({ oldCabinet, objects: hub.objects }, kind, { sort: this.sortKeys });
    this.systemsPager = new SystemsPager(oldCabinet, hub.objects.forHolders);
    this.filters = new OldFilters(kind, listFilters, this.list, this.systemsPager);
    makeAutoObservable<ListView, 'app' | 'hub' | 'systemsPager' | 'stopListening'>(this, {
      // Compared shallowly: a reload without changes redraws no row.
      items: computed({ equals: compareShallow }),
      controllers: computed({ equals: compareStructural }),
      list: false,
      filters: false,
      kind: false,
      app: false,
      hub: false,
      systemsPager: false,
      stopListening: false,
    });
  }

  open(): void {
    this.stopListening = this.hub.removal.onDeleted((id) => this.list.drop([id]));
    void this.list.refresh();
    this.filters.open();
    void this.systemsPager.loadAll();
  }

  close(): void {
    this.stopListening();
    this.filters.close();
    this.systemsPager.close();
    this.list.close();
  }

  /** Includes the controllers, since one may be new or gone. */
  async reload(): Promise<void> {
    await Promise.all([this.list.reload(), this.systemsPager.loadAll()]);
  }

  /** The names of the controllers whose objects are listed, by their ids. */
  get controllers(): ReadonlyMap<number | undefined, string> {
    return controllerNamesOf(this.list.items.map(({ record }) => record));
  }

  get items(): readonly ObjectHolder[] {
    const { search, list, filters } = this;
    const query = search.trim().toLowerCase();
    const isFound = ({ name, json }: ObjectRecord) =>
      [name, readJsonPath(['info', 'ident'], json, 'text'), readJsonPath(['ident'], json, 'text')].some((text) =>
        text?.toLowerCase().includes(query),
      );
    return list.items.filter(({ record }) => (!query || isFound(record)) && filters.accepts(record));
  }

  get hasNoSystem(): boolean {
    return this.systemsPager.all?.length === 0;
  }

  /** Searches by name or serial number. */
  setSearch(text: string): void {
    this.search = text;
  }

  get sorting(): SortOption[] {
    const { current } = this.app.settings;
    return sortings[this.kind].switches.map(({ title, setting }) => ({
      title: translate(title),
      isOn: current[setting],
    }));
  }

  async sortBy(options: readonly SortOption[]): Promise<void> {
    const { switches } = sortings[this.kind];
    const changes = switches.map(({ setting }, index) => [setting, options[index]?.isOn ?? false]);
    await this.app.settings.change(Object.fromEntries(changes));
    await this.list.setSort(this.sortKeys);
  }

  /** The sort order, by the cloud's names. */
  private get sortKeys(): string[] {
    return sortings[this.kind].keysOf(this.app.settings.current);
  }
}
