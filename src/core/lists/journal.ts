import { computed, type IObservableValue, makeObservable, observable, runInAction } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type JournalEvent, readJournalEvent } from '../model/journalEvent';
import type { CloudObject } from '../objects/cloudObject';
import { Turns } from '../turns';
import { contentOf, hasNextPage, type PageRequest, QueriedList } from './queriedList';
import type { Period } from './telemetry';

const pageSize = 50;
const hour = 3600;

/** Somebody whose actions a journal can show; a friend, or the user, unless it is a technician. */
export interface JournalPerson {
  id: number;
  name: string;
  isTechnician: boolean;
}

export interface JournalQuery {
  from?: Date;
  to?: Date;
  /** All objects when there are none. */
  objectIds?: readonly number[];
  /** These, where the user has chosen them. */
  objects?: readonly CloudObject[];
  person?: Omit<JournalPerson, 'name'> & { name?: string };
  isOldestFirst?: boolean;
  text?: string;
}

/** The pages of the account's own journal. */
export const accountJournal =
  (newCabinet: Pick<NewCabinetClient, 'v3Call'>): PageRequest =>
  (params) =>
    newCabinet.v3Call('journal', 'GET', params);

/** What has happened to the account's objects, page by page. */
export class Journal extends QueriedList<JournalQuery, JournalEvent> {
  private readonly shown: IObservableValue<Period | undefined>;

  constructor(request: PageRequest, query: JournalQuery = {}) {
    const shown = observable.box<Period | undefined>(undefined, { deep: false });
    const turns = new Turns();
    let offset = 0;
    const load = async (asked: JournalQuery, { page }: { page: number }) => {
      const turn = turns.next();
      const content = contentOf(await request({ page, per_page: pageSize, ...paramsOf(asked) }));
      const found = (readJsonPath(['journal'], content, 'list') ?? []).filter(isJsonMap);
      const [begin = 0, end = 0] = ['begin', 'end'].map((key) => readJsonPath(['time_range', key], content, 'number'));
      const items = found.map(readJournalEvent).filter((event) => event !== undefined);
      if (page === 1) offset = asked.from || !items.length ? 0 : hoursBetween(end, newestOf(items));
      const dateOf = (seconds: number) => new Date((seconds + offset) * 1000);
      const period = begin > 0 && end > 0 ? { from: dateOf(begin), to: dateOf(end) } : undefined;
      if (!turn.isOver) runInAction(() => shown.set(period));
      return { items, hasMore: hasNextPage(content, page, found.length, pageSize) };
    };
    super(load, query);
    this.shown = shown;
    makeObservable(this, { period: computed });
  }

  /** The time that the journal covers, as far as the cloud tells. */
  get period(): Period | undefined {
    return this.shown.get();
  }
}

function paramsOf({ from, to, objectIds = [], person, isOldestFirst, text }: JournalQuery): JsonMap {
  const secondsOf = (date: Date) => Math.floor(date.getTime() / 1000);
  return {
    ...(from && { time_range_begin: secondsOf(from) }),
    ...(to && { time_range_end: secondsOf(to) }),
    ...(objectIds.length && { object_ids: objectIds.join(',') }),
    ...(person && { [person.isTechnician ? 'technician_id' : 'friend_id']: person.id }),
    ...(isOldestFirst && { sort: 'asc' }),
    ...(text && { text }),
  };
}

const newestOf = (events: readonly JournalEvent[]) =>
  Math.floor(Math.max(...events.map(({ time }) => time.getTime())) / 1000);

/** Some servers tell the range in another time zone than the events: the newest event shows by how many hours. */
function hoursBetween(end: number, newest: number): number {
  const whole = Math.round((newest - end) / hour) * hour;
  return Math.abs(newest - end - whole) <= 1 ? whole : 0;
}
