import { compareStructural, makeObservable, observableRef, runInAction } from 'mobx';
import type { NewCabinetClient } from '../api/newCabinet';
import { definedMembers } from '../json/definedMembers';
import { isJsonMap, type JsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type JournalEvent, readJournalEvent } from '../model/journalEvent';
import type { CloudObject } from '../objects/cloudObject';
import { Turns } from '../turns';
import type { Page, PageStart } from './pagedList';
import { contentOf, hasNextPage, type PageRequest, QueriedList } from './queriedList';
import type { Period } from './telemetry';

const pageSize = 50;
const hour = 3600;

/** A person whose actions a journal can show: a technician, a friend, or the user. */
export interface JournalPerson {
  id: number;
  name: string;
  isTechnician: boolean;
}

export interface JournalQuery {
  from?: Date;
  to?: Date;
  /** All objects if empty. */
  objectIds?: readonly number[];
  /** The same objects, if the user has chosen them. */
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

/** The events of the account's objects, page by page. */
export class Journal extends QueriedList<JournalQuery, JournalEvent> {
  /** The period that the journal covers, if the cloud reports it. */
  period: Period | undefined = undefined;
  /** By how many seconds the reported period is wrong. */
  private timeOffset = 0;
  private readonly asking = new Turns();

  constructor(
    private readonly request: PageRequest,
    query: JournalQuery = {},
  ) {
    super(query);
    makeObservable(this, { period: observableRef });
  }

  protected async fetch({ page }: PageStart): Promise<Page<JournalEvent>> {
    const turn = this.asking.next();
    const { query } = this;
    const content = contentOf(await this.request({ page, per_page: pageSize, ...paramsOf(query) }));
    const records = (readJsonPath(['journal'], content, 'list') ?? []).filter(isJsonMap);
    const [begin = 0, end = 0] = ['begin', 'end'].map((key) => readJsonPath(['time_range', key], content, 'number'));
    const items = records.map(readJournalEvent).filter((event) => event !== undefined);
    if (page === 1 && !turn.isOver)
      this.timeOffset = query.from || !items.length ? 0 : hoursBetween(end, newestOf(items));
    const dateOf = (seconds: number) => new Date((seconds + this.timeOffset) * 1000);
    const period = begin > 0 && end > 0 ? { from: dateOf(begin), to: dateOf(end) } : undefined;
    if (!turn.isOver) runInAction(() => (this.period = period));
    // Newer events have pushed the end of the list onto this page.
    const repeatedAt = page === 1 ? -1 : items.findLastIndex((event) => compareStructural(event, this.items.at(-1)));
    return { items: items.slice(repeatedAt + 1), hasMore: hasNextPage(content, page, records.length, pageSize) };
  }
}

function paramsOf({ from, to, objectIds = [], person, isOldestFirst, text }: JournalQuery): JsonMap {
  const secondsOf = (date: Date) => Math.floor(date.getTime() / 1000);
  return definedMembers({
    time_range_begin: from && secondsOf(from),
    time_range_end: to && secondsOf(to),
    object_ids: objectIds.length ? objectIds.join(',') : undefined,
    technician_id: person?.isTechnician ? person.id : undefined,
    friend_id: person?.isTechnician ? undefined : person?.id,
    sort: isOldestFirst ? 'asc' : undefined,
    text: text || undefined,
  });
}

const newestOf = (events: readonly JournalEvent[]) =>
  Math.floor(Math.max(...events.map(({ time }) => time.getTime())) / 1000);

/** Some servers report the period in another time zone than the events. The newest event tells the difference. */
function hoursBetween(end: number, newest: number): number {
  const offset = Math.round((newest - end) / hour) * hour;
  return Math.abs(newest - end - offset) <= 1 ? offset : 0;
}
