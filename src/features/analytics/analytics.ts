import { makeAutoObservable, makeObservable, computed, observable, observableRef, runInAction } from 'mobx';
import type { Foreground } from '../../core/api/foreground';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { PagedList } from '../../core/lists/pagedList';
import { hasNextPage } from '../../core/lists/queriedList';
import { Loading } from '../../core/loading';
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
  type Zone,
} from './template';

type Cabinet = Pick<NewCabinetClient, 'v3Call'>;

const pageSize = 25;
/** So soon after it was asked for, the cloud should have a report. */
const reportTime = 3000;

/** One change at a time, and why the last one has failed. */
export class Changes {
  isRunning = false;
  failure: unknown = undefined;

  /** @param isReady whether what is to be changed is there */
  constructor(private readonly isReady: () => boolean) {
    makeAutoObservable<Changes, 'isReady'>(this, { failure: observableRef, isReady: false });
  }

  get areAllowed(): boolean {
    return !this.isRunning && this.isReady();
  }

  /** What has failed concerns nobody any more. */
  forget(): void {
    this.failure = undefined;
  }

  /** Tells whether it is done. */
  async run(work: () => Promise<unknown>): Promise<boolean> {
    if (!this.areAllowed) return false;
    this.isRunning = true;
    this.failure = undefined;
    let failure: unknown;
    try {
      await work();
    } catch (error) {
      failure = error ?? new Error('Unknown failure');
    }
    runInAction(() => {
      this.isRunning = false;
      this.failure = failure;
    });
    return failure === undefined;
  }
}

export interface ListEntry extends ReportHead {
  objectCount: number;
}

/** The account's templates, or the reports of one. */
export class AnalyticsList {
  readonly pages: PagedList<ListEntry>;
  readonly changes = new Changes(() => this.isSettled);
  private readonly marks = observable.set<number>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly services: { newCabinet: Cabinet; foreground?: Foreground },
    readonly templateId?: number,
  ) {
    const { newCabinet, foreground } = services;
    const [path, key] = this.isOfReports ? ['reports', 'reports'] : ['analytics', 'analytics_templates'];
    this.pages = new PagedList(async ({ page }) => {
      const query = {
        page,
        per_page: pageSize,
        ...(templateId !== undefined && { analytics_template_id: templateId }),
      };
      const answer = await newCabinet.v3Call(`analytics/${path}`, 'GET', query);
      const items = recordsIn(answer, key!).map(readEntry);
      return { items, hasMore: hasNextPage(answer, page, items.length, pageSize) };
    }, foreground);
    makeObservable(this, { ticked: computed });
  }

  get isOfReports(): boolean {
    return this.templateId !== undefined;
  }

  /** What has left the list isn't ticked any more. */
  get ticked(): readonly number[] {
    return this.pages.items.map(({ id }) => id).filter((id) => this.marks.has(id));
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
    this.pages.close();
  }

  /** Once, when the last report that was asked for should be there. */
  refreshSoon(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.pages.refresh(), reportTime);
  }

  /** Makes a template and gives its id. */
  async create(name: string): Promise<number | undefined> {
    let id: number | undefined;
    const isDone = await this.changes.run(async () => {
      id = readJsonPath(
        ['id'],
        await this.services.newCabinet.v3Call('analytics/analytics', 'POST', { name }),
        'integer',
      );
      await this.pages.refresh();
    });
    return isDone ? id : undefined;
  }

  /** One that can't be deleted doesn't keep the others. */
  deleteTicked(): Promise<boolean> {
    const ids = this.ticked;
    return this.changes.run(async () => {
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
export class AnalyticsRecord<T> {
  readonly answer: Loading<T>;
  readonly changes = new Changes(() => this.answer.state === 'loaded');

  constructor(
    protected readonly newCabinet: Cabinet,
    path: string,
    read: (json: JsonMap) => T,
  ) {
    this.answer = new Loading(async () => read(await newCabinet.v3Call(path, 'GET')));
  }

  open(): void {
    void this.answer.load();
  }

  close(): void {
    this.answer.close();
  }
}

/** What the zone editor sends. */
export interface ZoneDraft extends Pick<Zone, 'name' | 'type' | 'colour'> {
  id?: number;
  settings: JsonMap;
}

/** A template and all that can be changed of it. Each change tells whether it is done. */
export class TemplateRecord extends AnalyticsRecord<Template> {
  private readonly path: string;

  constructor(newCabinet: Cabinet, id: number) {
    const path = `analytics/analytics/${id}`;
    super(newCabinet, path, readTemplate);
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

  /** Counts an object's time in a zone, or doesn't any more. */
  async toggle(object: TemplateObject, zone: Zone): Promise<boolean> {
    const template = this.answer.value;
    if (!template || !fits(object, zone)) return false;
    return this.bind(zone, [object], isBound(template, object, zone) ? 'DELETE' : 'POST');
  }

  async bindAll(zone: Zone): Promise<boolean> {
    const objects = this.answer.value ? unboundOf(this.answer.value, zone) : [];
    return objects.length > 0 && this.bind(zone, objects, 'POST');
  }

  saveZone({ id, name, type, colour, settings }: ZoneDraft): Promise<boolean> {
    const zone = { name, zone_type: type, color: colour, settings };
    return id === undefined ? this.change('POST', '/zones', zone) : this.change('PUT', `/zones/${id}`, zone);
  }

  deleteZone({ id }: Zone): Promise<boolean> {
    return this.change('DELETE', '/zones', { zone_ids: [id] });
  }

  /** Asks for a report; the cloud makes it by and by. */
  async order({ from, to }: { from: number; to: number }): Promise<boolean> {
    const template = this.answer.value;
    if (!template || !isReady(template) || from >= to) return false;
    const period = { period_raraz: from, period_end: to };
    return this.changes.run(() => this.newCabinet.v3Call(`${this.path}/reports`, 'POST', period));
  }

  private bind(zone: Zone, objects: readonly TemplateObject[], method: 'POST' | 'DELETE'): Promise<boolean> {
    return this.change(method, '/bindings', {
      bindings: objects.map((object) => ({ zone_id: zone.id, object_id: object.id })),
    });
  }

  private change(method: string, place: string, params: JsonMap): Promise<boolean> {
    return this.changes.run(async () => {
      await this.newCabinet.v3Call(this.path + place, method, params);
      await this.answer.load();
    });
  }
}
