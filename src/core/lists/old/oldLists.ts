import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { FormatFailure } from '../../api/errors';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { definedMembers } from '../../json/definedMembers';
import { isJsonMap, type Json, type JsonMap } from '../../json/json';
import { readJsonPath } from '../../json/read';
import { logLine } from '../../log/logLine';
import { parseObjectRecord } from '../../model/old/records/parse';
import { SystemRecord } from '../../model/old/records/systems';
import type { HolderServices } from '../../objects/old/objectHolder';
import { type Page, PagedList, type PageStart } from '../pagedList';
import { QueriedList } from '../queriedList';
import type { NamedRecord } from '../tables';

const projectsPerPage = 40;
const systemsPerPage = 100;
const eventsPerPage = 1000;
const objectsPerPage = 20;

/** The account's controllers in the old cabinet, with their count. The page that shows them reports failures. */
export class SystemsPager extends PagedList<SystemRecord> {
  /** All controllers, even hidden ones. Undefined until a page has loaded them; only a complete load replaces them. */
  all: readonly SystemRecord[] | undefined;
  summary: { count?: number; offline?: number } = {};

  /** @param account keeps the controllers, so that the next page has them at once */
  constructor(
    private readonly oldCabinet: OldCabinetClient,
    private readonly account: Pick<HolderServices, 'systems'> = {},
  ) {
    super();
    this.all = account.systems;
    makeObservable(this, { all: observableRef, summary: observableRef });
  }

  /** Never rejects; the known controllers stay. */
  async loadAll(): Promise<void> {
    const { items } = this;
    await this.refresh();
    await this.loadRest();
    if (this.failure) return logLine(`Controllers not loaded: ${this.failure}`);
    // If the account has changed meanwhile, the items are still those of the last one.
    if (this.items !== items && !this.isLoading && !this.hasMore)
      runInAction(() => (this.all = this.account.systems = this.items));
  }

  protected async fetch({ page: pageNumber }: PageStart): Promise<Page<SystemRecord>> {
    const page = this.oldCabinet.legacyListItems('objects/list_systems', {
      start: (pageNumber - 1) * systemsPerPage,
      amount: systemsPerPage,
      quiet: 'exceptSessionEnd',
      needsList: true,
    });
    const [records, summary] = await Promise.all([page, this.oldCabinet.systemsSummary()]);
    runInAction(() => (this.summary = summary));
    // The cloud's list can contain other objects.
    const items = records.map((json) => parseObjectRecord(json)).filter((record) => record instanceof SystemRecord);
    return { items, hasMore: records.length >= systemsPerPage };
  }
}

export interface HistoryEvent {
  text: string;
  timestamp: number;
}

/** Selects the events of a programme or of a system: all of them, chosen kinds, or only those of its devices. */
export interface HistoryQuery {
  from: Date;
  to: Date;
  programId?: number;
  systemId?: number;
  deviceIds?: number[];
  callSms?: Json;
  mail?: Json;
  systemEvent?: Json;
}

/** The old cabinet's journal. */
export class EventHistory extends QueriedList<HistoryQuery, HistoryEvent> {
  constructor(
    private readonly oldCabinet: OldCabinetClient,
    query: HistoryQuery,
  ) {
    super(query);
  }

  protected async fetch({ count }: PageStart): Promise<Page<HistoryEvent>> {
    const { path, params } = historyRequest(this.query);
    const answer = await this.oldCabinet.legacyRequest(path, {
      params: { ...params, list_raraz: count, list_amount: eventsPerPage },
      // The journal of a programme shows its failure only on the page.
      ...(this.query.programId === undefined ? { alwaysNotify: true } : { quiet: 'exceptSessionEnd' }),
    });
    if (!Array.isArray(answer.events)) throw new FormatFailure('No events in the answer');
    const items = answer.events.map((event) => ({
      text: readJsonPath(['text'], event, 'text') ?? '',
      timestamp: readJsonPath(['timestamp'], event, 'integer') ?? 0,
    }));
    return { items, hasMore: items.length > 0 };
  }
}

function historyRequest(query: HistoryQuery): { path: string; params: JsonMap } {
  const { from, to, programId, systemId, deviceIds, callSms, mail, systemEvent } = query;
  const period = { timestamp_raraz: from.getTime(), timestamp_end: to.getTime() };
  if (programId !== undefined) return { path: 'history/program_events', params: { ...period, program_id: programId } };
  const systemFilter =
    systemId === undefined ? {} : { system_id: systemId, call_sms: callSms, mail, system_event: systemEvent };
  const filters = definedMembers({ ...systemFilter, device_ids: deviceIds });
  return { path: 'history/events_history', params: { ...period, ...filters } };
}

/** Objects of the old cabinet for pickers: first the chosen ones, then the cloud's list. */
export class ObjectPages extends QueriedList<JsonMap, JsonMap> {
  /** @param kind the part of the path after "objects/", such as "list" */
  constructor(
    private readonly oldCabinet: OldCabinetClient,
    private readonly kind: string,
    query: JsonMap,
    private readonly pinned: readonly JsonMap[] = [],
    private readonly pageSize = objectsPerPage,
  ) {
    super(query);
    makeObservable(this, { visible: computed });
  }

  get visible(): readonly JsonMap[] {
    const ids = new Set(this.pinned.map(({ id }) => id));
    return [...this.pinned, ...this.items.filter(({ id }) => !ids.has(id))];
  }

  protected async fetch({ count: start }: PageStart): Promise<Page<JsonMap>> {
    const page = { start, amount: this.pageSize, filter: this.query };
    const items = await this.oldCabinet.legacyListItems(`objects/${this.kind}`, page);
    return { items, hasMore: items.length > 0 };
  }
}

/** The account's projects in the old cabinet. */
export class OldProjectList extends PagedList<NamedRecord> {
  constructor(private readonly oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>) {
    super();
  }

  protected async fetch({ count: start }: PageStart): Promise<Page<NamedRecord>> {
    const params = { list_raraz: start, list_amount: projectsPerPage };
    const answer = await this.oldCabinet.legacyRequest('projects/get_projects', { params });
    const total = readJsonPath(['item_count'], answer, 'integer') ?? Infinity;
    // If the start is beyond the last project, the cloud repeats the list.
    const list = start < total ? (readJsonPath(['list'], answer, 'list') ?? []) : [];
    const items = list.filter(isJsonMap).map((json) => ({
      id: readJsonPath(['id'], json, 'integer') ?? -1,
      name: readJsonPath(['name'], json, 'text') ?? '',
    }));
    return { items, hasMore: items.length > 0 && start + items.length < total };
  }
}
