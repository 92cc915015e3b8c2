import { action, makeObservable, runInAction } from 'mobx';
import type { OldCabinetClient } from '../../api/oldCabinet';
import { definedMembers } from '../../json/definedMembers';
import type { JsonMap } from '../../json/json';
import { isKind } from '../../model/old/kinds';
import { DeviceRecord } from '../../model/old/records/devices';
import type { ObjectRecord } from '../../model/old/records/objectRecord';
import { parseObjectRecord } from '../../model/old/records/parse';
import { ScriptReferenceRecord } from '../../model/old/records/programmes';
import type { ObjectStore } from '../../objects/objectStore';
import { holderOf, type ObjectHolder } from '../../objects/old/objectHolder';
import { type Page, PagedList } from '../pagedList';

export interface OldListServices {
  oldCabinet: Pick<OldCabinetClient, 'legacyListItems'>;
  objects: Pick<ObjectStore, 'forHolders'>;
}

export interface OldListOptions {
  /** Only objects of this controller. */
  systemId?: number;
  /** The cloud's sort keys, most important first. */
  sort?: readonly string[];
}

/** Values of "local_id_object_group". */
const systemAndDeviceGroups = [0, 1, 2];
const programmeGroup = 10;

const attachedDevices: JsonMap = {
  is_hidden: false,
  local_id_object_type: [2, 0],
  local_id_object_group: systemAndDeviceGroups,
};
/** Only the second channels of thermostats. */
const secondChannelFilter: JsonMap = { ...attachedDevices, local_id_object_type: [2], branch: '12' };

export type OldListKind = 'systems' | 'devices' | 'programmes' | 'favourites';

/** The path, the filter and the number of rows per load, for each kind of list. */
const lists: Record<OldListKind, { path: string; filter: JsonMap; pageSize: number }> = {
  // With hidden ones, which only this list can show again.
  systems: { path: 'objects/list_systems', filter: {}, pageSize: 100 },
  devices: { path: 'objects/list', filter: attachedDevices, pageSize: 200 },
  programmes: {
    path: 'objects/list_objects_with_more_info',
    filter: { is_hidden: false, local_id_object_group: [programmeGroup] },
    pageSize: 80,
  },
  favourites: { path: 'objects/list_favorite_objects', filter: { is_hidden: false }, pageSize: Infinity },
};

/**
 * A list of the old cabinet: controllers, controllers with their devices, programmes, or favourites. Every load begins
 * with the first row, so that it also updates known rows. A thermostat with two channels is one row, that of the first.
 */
export class OldObjectList extends PagedList<ObjectHolder> {
  private readonly pageSize: number;
  /** How many rows were requested. */
  private limit: number;
  private readonly holdersWithoutId = new Map<string | number, ObjectHolder>();

  constructor(
    private readonly services: OldListServices,
    private readonly kind: OldListKind,
    private options: OldListOptions = {},
  ) {
    super();
    this.pageSize = this.limit = lists[kind].pageSize;
    makeObservable(this, { drop: action });
  }

  /** Loads the first rows again. */
  override refresh(): Promise<void> {
    this.limit = this.pageSize;
    return super.refresh();
  }

  /** Loads as many rows as before. */
  reload(): Promise<void> {
    return super.refresh();
  }

  override async loadMore(): Promise<void> {
    if (this.isLoading || !this.hasMore || this.failure) return;
    this.limit += this.pageSize;
    await super.refresh();
  }

  setSort(sort: readonly string[]): Promise<void> {
    this.options = { ...this.options, sort };
    return this.refresh();
  }

  /** Removes deleted objects at once, and everything that belongs to a deleted controller. */
  drop(ids: readonly number[]): void {
    const dropped = this.items.filter(({ id }) => ids.includes(id));
    const systemIds = dropped.filter(({ record }) => isKind(record, 'system')).map(({ record }) => record.systemId);
    const isBelow = ({ record }: ObjectHolder) => record.systemId !== undefined && systemIds.includes(record.systemId);
    this.items = this.items.filter((item) => !dropped.includes(item) && !isBelow(item));
    // An answer in flight may still contain them.
    if (this.isLoading) void this.reload();
  }

  protected async fetch(): Promise<Page<ObjectHolder>> {
    const requestedAt = performance.now();
    const { records, secondChannels, hasMore } = await fetchObjects(
      this.services.oldCabinet,
      this.kind,
      this.limit,
      this.options,
    );
    return runInAction(() => {
      const holderFor = (record: ObjectRecord) => this.holderFor(record, requestedAt);
      const secondIds = new Set(Array.from(secondChannels.values(), ({ id }) => id));
      const items = records.filter(({ id }) => !secondIds.has(id)).map(holderFor);
      for (const item of items) {
        const other = secondChannels.get(item.id);
        if (other) item.join(holderFor(other));
      }
      return { items, hasMore };
    });
  }

  private holderFor(record: ObjectRecord, requestedAt: number): ObjectHolder {
    const key = rowKey(record);
    const holder = this.holdersWithoutId.get(key) ?? holderOf(this.services.objects, record);
    if (record.id < 0) this.holdersWithoutId.set(key, holder);
    holder.applySnapshot(record.json, requestedAt);
    return holder;
  }
}

/** The unique key of an object in a list: a user's own programme may only have an id within its controller. */
export const rowKey = ({ id, systemId, localId }: Pick<ObjectRecord, 'id' | 'systemId' | 'localId'>) =>
  id < 0 ? `${systemId}.${localId}` : id;

type Client = OldListServices['oldCabinet'];

interface FetchedObjects {
  records: ObjectRecord[];
  /** The second channels by the id of the first. They needn't be in `records`. */
  secondChannels: ReadonlyMap<number, ObjectRecord>;
  hasMore: boolean;
}

async function fetchObjects(
  oldCabinet: Client,
  kind: OldListKind,
  limit: number,
  { systemId, sort = [] }: OldListOptions,
): Promise<FetchedObjects> {
  const { path, filter } = lists[kind];
  const page = Number.isFinite(limit) ? { start: 0, amount: limit } : {};
  const items = await oldCabinet.legacyListItems(path, {
    ...page,
    quiet: 'exceptSessionEnd',
    filter: {
      ...filter,
      ...definedMembers({ id_system: systemId, sort: kind === 'devices' || sort.length ? [...sort] : undefined }),
    },
  });
  const all = readRecords(items);
  const records = kind === 'programmes' ? all.filter((record) => isKind(record, 'programme')) : all;
  const secondChannels = kind === 'devices' ? await findSecondChannels(oldCabinet, records) : new Map();
  return { records, secondChannels, hasMore: items.length >= limit };
}

async function findSecondChannels(oldCabinet: Client, records: ObjectRecord[]): Promise<Map<number, ObjectRecord>> {
  const pairs = pairChannels(records, records);
  if (!records.some((record) => isFirstChannel(record) && !pairs.has(record.id))) return pairs;
  const items = await oldCabinet.legacyListItems('objects/list', {
    start: 0,
    amount: 100,
    filter: secondChannelFilter,
    quiet: 'exceptSessionEnd',
  });
  return new Map([...pairs, ...pairChannels(records, readRecords(items))]);
}

/** Leaves out the gaps in the cloud's list. */
const readRecords = (items: JsonMap[]) =>
  items
    .map((item) => parseObjectRecord(item))
    .filter((record) => record.id >= 0 || (record instanceof ScriptReferenceRecord && record.localId !== undefined));

const isThermostat = (record: ObjectRecord) => record instanceof DeviceRecord && isKind(record, 'modbusThermostat');
const channelOf = (record: ObjectRecord) => (record instanceof DeviceRecord ? record.channelIndex : undefined) ?? 0;
const isFirstChannel = (record: ObjectRecord) => isThermostat(record) && channelOf(record) === 1;
/** Both channels of a thermostat have the same address. */
const addressOf = (record: ObjectRecord) =>
  `${record.systemId} ${record instanceof DeviceRecord ? record.address : ''}`;

/** The second channels among `candidates`, by the id of the first channel in `records`. */
function pairChannels(
  records: readonly ObjectRecord[],
  candidates: readonly ObjectRecord[],
): Map<number, ObjectRecord> {
  const seconds = candidates.filter((record) => isThermostat(record) && channelOf(record) > 1);
  const secondsByAddress = new Map(seconds.map((record) => [addressOf(record), record]));
  const pairs = new Map<number, ObjectRecord>();
  for (const record of records.filter(isFirstChannel)) {
    const second = secondsByAddress.get(addressOf(record));
    if (second) pairs.set(record.id, second);
  }
  return pairs;
}
