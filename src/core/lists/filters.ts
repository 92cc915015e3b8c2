import { action, compareStructural, computed, makeObservable, observableRef } from 'mobx';
import { TimeoutFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type Json, type JsonMap } from '../json/json';
import { parseCloudJson, putMember } from '../json/order';
import { readJsonPath } from '../json/read';
import { deepCopyJson } from '../json/write';
import { logLine } from '../log/logLine';
import type { CloudObject } from '../objects/cloudObject';
import type { Streams } from '../realtime/eventStream';
import type { LiveSession, LiveSessions } from '../realtime/liveSession';
import { decodeCharacters } from '../texts/characters';
import { withTimeout, StaleAnswer } from '../turns';
import type { Lists } from './lists';
import type { ListKind } from './objectLists';

/** The sections that have another name in queries. */
const queryNames: Record<string, string> = {
  systems: 'system_ids',
  statuses: 'state_statuses',
  connections: 'connection_ports',
};
const pauseAfterChange = 800;
const systemsLimit = 15_000;

export interface FilterServices {
  streams: Streams;
  live: LiveSessions;
  newCabinet: Pick<NewCabinetClient, 'version'>;
}

/** The filter options for the lists of a kind, kept current by the cloud, and the user's selection. */
export class FilterSource {
  /** The values by section ("systems", "categories", "types" …), mostly with the number of matching objects. */
  options: JsonMap = {};
  /** The controllers that the options name, by id. */
  names: JsonMap = {};
  /** The account's controllers, from the latest options that named them; undefined until then. */
  systemIds: readonly number[] | undefined = undefined;
  /** The values that the user has selected, by section. */
  selection: ReadonlyMap<string, ReadonlySet<string>> = new Map();
  private pendingRefreshes: { resolve(): void; reject(failure: unknown): void }[] = [];
  private stopFollowing = () => {};

  constructor(
    private readonly services: FilterServices,
    readonly kind: ListKind,
  ) {
    makeObservable<FilterSource, 'setOptions'>(this, {
      options: observableRef,
      names: observableRef,
      systemIds: observableRef,
      selection: observableRef,
      select: action,
      clear: action,
      setOptions: action,
    });
  }

  valuesOf(section: string): readonly string[] {
    const options = this.options[section];
    return Array.isArray(options) ? options.map(String) : Object.keys(isJsonMap(options) ? options : {});
  }

  isSelected(section: string, value: string): boolean {
    return this.selection.get(section)?.has(value) ?? false;
  }

  select(section: string, values: readonly string[], isOn = true): void {
    const selectedValues = new Set(this.selection.get(section));
    for (const value of values) selectedValues[isOn ? 'add' : 'delete'](value);
    this.selection = new Map(this.selection).set(section, selectedValues);
  }

  /** Clears all sections unless some are named. */
  clear(names: readonly string[] = [...this.selection.keys()]): void {
    this.selection = new Map([...this.selection].filter(([name]) => !names.includes(name)));
  }

  /** The selection, as parameters for a list. */
  query(): JsonMap {
    const selectedSections = [...this.selection].filter(([, values]) => values.size);
    return Object.fromEntries(selectedSections.map(([name, values]) => [queryNames[name] ?? name, [...values]]));
  }

  /** Loads the options again. If another refresh overtakes this one, it resolves with that. */
  refresh(): Promise<void> {
    const refreshed = new Promise<void>((resolve, reject) => this.pendingRefreshes.push({ resolve, reject }));
    this.stopFollowing();
    if (this.services.newCabinet.version === 'v4') this.followSession();
    else this.followStream();
    return refreshed;
  }

  close(): void {
    this.stopFollowing();
    this.settleRefreshes(new StaleAnswer());
  }

  /** A v3 server only reports that the options have changed. */
  private followStream() {
    const stream = this.services.streams.open(`sse/${this.kind}/filters`);
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    this.stopFollowing = () => {
      isOver = true;
      clearTimeout(timer);
      stream.stop();
    };
    stream.follow({
      event: ({ type, data }) => {
        if (['update', 'add', 'delete'].includes(type)) {
          clearTimeout(timer);
          timer = setTimeout(() => this.refreshAlone(), pauseAfterChange);
        } else if (type === 'create' && data) {
          const state = parseCloudJson(data);
          this.setOptions(readJsonPath(['filters'], state, 'map') ?? {}, readJsonPath(['objects'], state, 'map') ?? {});
          this.settleRefreshes();
        }
      },
      failure: (failure) => this.settleRefreshes(failure),
      end: () => isOver || this.close(),
    });
  }

  private refreshAlone() {
    this.refresh().catch((failure) => logLine(`Filter refresh failed: ${failure}`));
  }

  /** A v4 server sends the options and the controllers' names separately. */
  private followSession() {
    const session = this.services.live.session();
    const { account, documents } = session;
    const loadSystems = () => {
      session.watchSystems().then(
        () => this.readSession(session),
        (failure) => this.settleRefreshes(failure),
      );
    };
    const unsubscribers = [
      session.onEvent(({ body }) => body.filters !== undefined && loadSystems()),
      documents.onChange((changed) => account.systemIds.some((id) => changed.has(id)) && this.readSession(session)),
    ];
    this.stopFollowing = () => unsubscribers.forEach((unsubscribe) => unsubscribe());
    loadSystems();
  }

  private readSession({ account, documents }: LiveSession) {
    const options = readJsonPath([this.kind], account.filters, 'map');
    if (!options) return;
    const ids = systemsIn(options) ?? [];
    const names: JsonMap = {};
    for (const id of ids) {
      const { name, type } = documents.get(id) ?? {};
      if (name !== undefined) putMember(names, String(id), { id, name, type: type ?? null });
    }
    this.setOptions(deepCopyJson(options), names);
    if (ids.every((id) => Object.hasOwn(names, id) || documents.isMissing(id))) this.settleRefreshes();
  }

  private setOptions(options: JsonMap, names: JsonMap) {
    if (!compareStructural(options, this.options)) this.options = options;
    if (!compareStructural(names, this.names)) this.names = names;
    this.systemIds = systemsIn(options) ?? this.systemIds;
  }

  private settleRefreshes(failure?: unknown) {
    for (const { resolve, reject } of this.pendingRefreshes.splice(0))
      if (failure === undefined) resolve();
      else reject(failure);
  }
}

const systemsIn = (options: Json) => readJsonPath(['systems'], options, 'integers');

/** The account's controllers. */
export class AccountSystems {
  constructor(private readonly filters: FilterSource) {
    makeObservable(this, { ids: computed({ equals: compareStructural }) });
  }

  /** Undefined until they are known. */
  get ids(): readonly number[] | undefined {
    return this.filters.systemIds;
  }

  /** Whether another controller has the same name. */
  hasNamesake({ id, name }: CloudObject): boolean {
    const others = Object.values(this.filters.names).filter((other) => readJsonPath(['id'], other, 'integer') !== id);
    return others.some((other) => decodeCharacters(readJsonPath(['name'], other, 'text') ?? '') === name);
  }
}

/** Shared by all lists of a kind until the sign-out. */
export function listFilters({ filters, services, streams }: Lists, kind: ListKind): FilterSource {
  const source = filters.get(kind) ?? new FilterSource({ ...services, streams }, kind);
  filters.set(kind, source);
  return source;
}

/** The account's controllers, which the first call loads. */
export function accountSystems(lists: Lists): AccountSystems {
  if (!lists.systems) {
    const filters = listFilters(lists, 'devices');
    lists.systems = new AccountSystems(filters);
    // Late options still count.
    const timeoutError = () => new TimeoutFailure(systemsLimit);
    withTimeout(() => filters.refresh(), systemsLimit, timeoutError).catch((failure) =>
      logLine(`AccountSystems: список систем не получен: ${failure}`),
    );
  }
  return lists.systems;
}
