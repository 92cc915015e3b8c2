import { computed, makeObservable, observable, reaction, runInAction } from 'mobx';
import { showFailure } from '../../controls/showFailure';
import { isRefusal, rethrowAsDoubt } from '../../core/api/errors';
import { failureText } from '../../core/api/errorTexts';
import type { Foreground } from '../../core/api/foreground';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import type { JsonMap } from '../../core/json/json';
import { mergeChanges } from '../../core/json/merge';
import { readJsonPath } from '../../core/json/read';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import { hasNextPage } from '../../core/lists/queriedList';
import { Loading } from '../../core/loading';
import type { Notices } from '../../core/notices';
import { catalogText } from '../../core/texts/catalogTexts';
import { Work } from '../../core/work';
import { type ReportHead, readHead } from './report';
import {
  fits,
  isBound,
  isReady,
  readTemplate,
  recordsIn,
  type Template,
  type TemplateObject,
  unboundOf,
  writeZone,
  type Zone,
} from './template';

interface AnalyticsServices {
  newCabinet: Pick<NewCabinetClient, 'v3Call'>;
  notices: Notices;
  foreground?: Foreground;
}

const pageSize = 25;
/** How long the cloud usually takes to make a report, in milliseconds. */
const reportTime = 3000;

export interface ListEntry extends ReportHead {
  objectCount: number;
}

class EntryPages extends PagedList<ListEntry> {
  constructor(
    private readonly newCabinet: AnalyticsServices['newCabinet'],
    private readonly templateId?: number,
    foreground?: Foreground,
  ) {
    super(foreground);
  }

  protected async fetch({ page }: PageStart): Promise<Page<ListEntry>> {
    const next = await this.ask(page);
    const isKnown = ({ id }: ListEntry) => this.items.some((entry) => entry.id === id);
    if (page === 1 || !next.items.some(isKnown)) return next;
    // New entries on the first page have pushed known ones onto this page.
    const first = await this.ask(1);
    return { ...next, items: [...next.items, ...first.items] };
  }

  private async ask(page: number): Promise<Page<ListEntry>> {
    const { templateId } = this;
    const isOfReports = templateId !== undefined;
    const answer = await this.newCabinet.v3Call(`analytics/${isOfReports ? 'reports' : 'analytics'}`, 'GET', {
      page,
      per_page: pageSize,
      ...(isOfReports && { analytics_template_id: templateId }),
    });
    const items = recordsIn(answer, isOfReports ? 'reports' : 'analytics_templates').map(readEntry);
    return { items, hasMore: hasNextPage(answer, page, items.length, pageSize) };
  }
}

/** Whether a failed request may have taken effect: the cloud hasn't refused it. */
const mayBeDone = ({ failure }: Work) => failure !== undefined && !isRefusal(failure);

/** The account's templates, or the reports of one. */
export class AnalyticsList {
  readonly pages: PagedList<ListEntry>;
  readonly work: Work;
  private readonly marks = observable.set<number>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly services: AnalyticsServices,
    readonly templateId?: number,
  ) {
    const { newCabinet, notices, foreground } = services;
    this.work = new Work({
      isReady: () => this.isSettled,
      tellLate: (failure) => showFailure(notices, failure, catalogText('controllers.main.analytics'), failureText),
    });
    this.pages = new EntryPages(newCabinet, templateId, foreground);
    makeObservable(this, { entries: computed, ticked: computed });
    // Unticks entries that have left the list, in case they return.
    reaction(
      () => this.entries.map(({ id }) => id),
      (ids) =>
        this.tick(
          [...this.marks].filter((id) => !ids.includes(id)),
          false,
        ),
    );
  }

  get isOfReports(): boolean {
    return this.templateId !== undefined;
  }

  /** Without the duplicates that arise when new entries shift the pages. Reports are sorted newest first. */
  get entries(): readonly ListEntry[] {
    const entries = [...new Map(this.pages.items.map((entry) => [entry.id, entry])).values()];
    return this.isOfReports ? entries.toSorted((one, other) => (other.created ?? 0) - (one.created ?? 0)) : entries;
  }

  get ticked(): readonly number[] {
    return this.entries.map(({ id }) => id).filter((id) => this.marks.has(id));
  }

  tick(ids: readonly number[], isTicked: boolean): void {
    runInAction(() => {
      for (const id of ids)
        if (isTicked) this.marks.add(id);
        else this.marks.delete(id);
    });
  }

  open(): void {
    void this.pages.refresh();
  }

  close(): void {
    clearTimeout(this.timer);
    this.work.leave();
    this.pages.close();
  }

  /** Refreshes the list once, when the last ordered report should be ready. */
  refreshSoon(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.pages.refresh(), reportTime);
  }

  /** Creates a template and returns its id. */
  async create(name: string): Promise<number | undefined> {
    let id: number | undefined;
    const isDone = await this.work.run(async () => {
      id = readJsonPath(
        ['id'],
        await this.services.newCabinet.v3Call('analytics/analytics', 'POST', { name }).catch(rethrowAsDoubt),
        'integer',
      );
      await this.pages.refresh();
    });
    if (mayBeDone(this.work)) void this.pages.refresh();
    return isDone ? id : undefined;
  }

  /** A failed deletion doesn't stop the others. */
  deleteTicked(): Promise<boolean> {
    const ids = this.ticked;
    return this.work.run(async () => {
      const failures: unknown[] = [];
      for (const id of ids)
        await this.services.newCabinet
          .v3Call(`analytics/${this.isOfReports ? 'reports' : 'analytics'}/${id}`, 'DELETE')
          .catch((failure: unknown) => failures.push(failure));
      await this.pages.refresh();
      if (failures.length) throw failures[0];
    });
  }

  private get isSettled(): boolean {
    const { isLoaded, isLoading, isLoadingMore, failure } = this.pages;
    return isLoaded && !isLoading && !isLoadingMore && !failure;
  }
}

function readEntry(json: JsonMap): ListEntry {
  return { ...readHead(json), objectCount: readJsonPath(['objects_count'], json, 'integer') ?? 0 };
}

/** One template or report. */
export class AnalyticsRecord<T extends { name: string }> {
  readonly answer: Loading<T>;
  readonly work: Work;
  protected readonly newCabinet: AnalyticsServices['newCabinet'];

  constructor({ newCabinet, notices }: AnalyticsServices, path: string, read: (json: JsonMap) => T) {
    this.newCabinet = newCabinet;
    this.answer = new Loading(async () => read(await newCabinet.v3Call(path, 'GET')));
    const { answer } = this;
    this.work = new Work({
      isReady: () => answer.state === 'loaded',
      tellLate: (failure) => showFailure(notices, failure, answer.value?.name, failureText),
    });
  }

  open(): void {
    void this.answer.load();
  }

  close(): void {
    this.work.leave();
    this.answer.close();
  }
}

/** One template. Its changes resolve to whether they succeeded. */
export class TemplateRecord extends AnalyticsRecord<Template> {
  private readonly path: string;

  constructor(services: AnalyticsServices, id: number) {
    const path = `analytics/analytics/${id}`;
    super(services, path, readTemplate);
    this.path = path;
  }

  rename(name: string): Promise<boolean> {
    return this.change('PATCH', '', { name });
  }

  addObjects(ids: readonly number[]): Promise<boolean> {
    return this.change('POST', '/objects', { ids: [...ids] });
  }

  removeObject({ id }: TemplateObject): Promise<boolean> {
    return this.change('DELETE', '/objects', { ids: [id] });
  }

  /** Binds an object to a zone, or unbinds it. */
  async toggle(object: TemplateObject, zone: Zone): Promise<boolean> {
    const template = this.answer.value;
    if (!template || !fits(object, zone)) return false;
    return this.bind(zone, [object], isBound(template, object, zone) ? 'DELETE' : 'POST');
  }

  async bindAll(zone: Zone): Promise<boolean> {
    const objects = this.answer.value ? unboundOf(this.answer.value, zone) : [];
    return objects.length > 0 && this.bind(zone, objects, 'POST');
  }

  /** @param before the zone as the user opened it, unless it is new */
  saveZone(zone: Omit<Zone, 'id'>, before?: Zone): Promise<boolean> {
    if (!before) return this.change('POST', '/zones', writeZone(zone));
    const { id } = before;
    return this.change('PUT', `/zones/${id}`, async () => {
      // The cloud takes only whole zones, and others may have changed this one, so the edits are merged.
      const { zones } = readTemplate(await this.newCabinet.v3Call(this.path, 'GET'));
      const now = zones.find((other) => other.id === id);
      return mergeChanges(writeZone(before), writeZone(zone), now && writeZone(now))!;
    });
  }

  deleteZone({ id }: Zone): Promise<boolean> {
    return this.change('DELETE', '/zones', { zone_ids: [id] });
  }

  /** Orders a report, which the cloud makes in the background. */
  async order({ from, to }: { from: number; to: number }): Promise<boolean> {
    const template = this.answer.value;
    if (!template || !isReady(template) || from >= to) return false;
    const period = { period_raraz: from, period_end: to };
    return this.work.run(() => this.newCabinet.v3Call(`${this.path}/reports`, 'POST', period).catch(rethrowAsDoubt));
  }

  private bind(zone: Zone, objects: readonly TemplateObject[], method: 'POST' | 'DELETE'): Promise<boolean> {
    return this.change(method, '/bindings', {
      bindings: objects.map((object) => ({ zone_id: zone.id, object_id: object.id })),
    });
  }

  private async change(method: string, place: string, params: JsonMap | (() => Promise<JsonMap>)): Promise<boolean> {
    const isDone = await this.work.run(async () => {
      await this.newCabinet.v3Call(this.path + place, method, typeof params === 'function' ? await params() : params);
      await this.answer.load();
    });
    if (mayBeDone(this.work)) void this.answer.load();
    return isDone;
  }
}
