import { computed, makeObservable, observable, reaction, runInAction } from 'mobx';
import { showFailure } from '../../controls/showFailure';
import { rethrowAsDoubt } from '../../core/api/errors';
import { failureText } from '../../core/api/errorTexts';
import type { Foreground } from '../../core/api/foreground';
import type { NewCabinetClient } from '../../core/api/newCabinet';
import type { JsonMap } from '../../core/json/json';
import { readJsonPath } from '../../core/json/read';
import { type Page, PagedList, type PageStart } from '../../core/lists/pagedList';
import { hasNextPage } from '../../core/lists/queriedList';
import { reloadAndRethrow } from '../../core/loading';
import type { Notices } from '../../core/notices';
import { TaskRunner } from '../../core/taskRunner';
import { catalogText } from '../../core/texts/catalogTexts';
import { type ReportHead, readHead } from './report';
import { recordsIn } from './template';

export interface AnalyticsServices {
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

/** Where the cloud keeps the account's templates, or the reports of one. */
const recordSource = (templateId?: number) =>
  templateId === undefined
    ? { path: 'analytics/analytics', responseKey: 'analytics_templates' }
    : { path: 'analytics/reports', responseKey: 'reports', filter: { analytics_template_id: templateId } };

class EntryPages extends PagedList<ListEntry> {
  constructor(
    private readonly newCabinet: AnalyticsServices['newCabinet'],
    private readonly source: ReturnType<typeof recordSource>,
    foreground?: Foreground,
  ) {
    super(foreground);
  }

  protected async fetch({ page }: PageStart): Promise<Page<ListEntry>> {
    const nextPage = await this.fetchPage(page);
    const isKnown = ({ id }: ListEntry) => this.items.some((entry) => entry.id === id);
    if (page === 1 || !nextPage.items.some(isKnown)) return nextPage;
    // New entries on the first page have pushed known ones onto this page.
    const firstPage = await this.fetchPage(1);
    return { ...nextPage, items: [...nextPage.items, ...firstPage.items] };
  }

  private async fetchPage(page: number): Promise<Page<ListEntry>> {
    const { path, responseKey, filter } = this.source;
    const answer = await this.newCabinet.v3Call(path, 'GET', { page, per_page: pageSize, ...filter });
    const items = recordsIn(answer, responseKey).map(readEntry);
    return { items, hasMore: hasNextPage(answer, page, items.length, pageSize) };
  }
}

/** The account's templates, or the reports of one. */
export class AnalyticsList {
  readonly pages: PagedList<ListEntry>;
  readonly work: TaskRunner;
  readonly isOfReports: boolean;
  private readonly source: ReturnType<typeof recordSource>;
  private readonly tickedIds = observable.set<number>();
  private refreshTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly services: AnalyticsServices,
    templateId?: number,
  ) {
    const { newCabinet, notices, foreground } = services;
    this.work = new TaskRunner({
      tellLate: (failure) => showFailure(notices, failure, catalogText('controllers.main.analytics'), failureText),
    });
    this.isOfReports = templateId !== undefined;
    this.source = recordSource(templateId);
    this.pages = new EntryPages(newCabinet, this.source, foreground);
    makeObservable(this, { entries: computed, ticked: computed });
    // Unticks entries that have left the list, in case they return.
    reaction(
      () => this.entries.map(({ id }) => id),
      (ids) =>
        this.tick(
          [...this.tickedIds].filter((id) => !ids.includes(id)),
          false,
        ),
    );
  }

  /** Without the duplicates that arise when new entries shift the pages. Reports are sorted newest first. */
  get entries(): readonly ListEntry[] {
    const entries = [...new Map(this.pages.items.map((entry) => [entry.id, entry])).values()];
    return this.isOfReports ? entries.toSorted((one, other) => (other.created ?? 0) - (one.created ?? 0)) : entries;
  }

  get ticked(): readonly number[] {
    return this.entries.map(({ id }) => id).filter((id) => this.tickedIds.has(id));
  }

  /** Whether the list can be changed. A refresh that begins while the user is asked to confirm doesn't stop the work. */
  get canBegin(): boolean {
    const { isLoaded, isLoading, isLoadingMore, failure } = this.pages;
    return this.work.canBegin && isLoaded && !isLoading && !isLoadingMore && !failure;
  }

  tick(ids: readonly number[], isTicked: boolean): void {
    runInAction(() => {
      for (const id of ids)
        if (isTicked) this.tickedIds.add(id);
        else this.tickedIds.delete(id);
    });
  }

  open(): void {
    void this.pages.refresh();
  }

  close(): void {
    clearTimeout(this.refreshTimer);
    this.work.detach();
    this.pages.close();
  }

  /** Refreshes the list once, when the last ordered report should be ready. */
  refreshSoon(): void {
    clearTimeout(this.refreshTimer);
    this.refreshTimer = setTimeout(() => void this.pages.refresh(), reportTime);
  }

  /** Creates a template and returns its id. */
  async create(name: string): Promise<number | undefined> {
    let id: number | undefined;
    const isDone = await this.work.run(async () => {
      const answer = await this.services.newCabinet
        .v3Call(this.source.path, 'POST', { name })
        .catch(reloadAndRethrow(() => this.pages.refresh()))
        .catch(rethrowAsDoubt);
      id = readJsonPath(['id'], answer, 'integer');
      await this.pages.refresh();
    });
    return isDone ? id : undefined;
  }

  /** Deletes entries, and then reloads the list. A failed deletion doesn't stop the others. */
  delete(ids: readonly number[]): Promise<boolean> {
    return this.work.run(async () => {
      const failures: unknown[] = [];
      for (const id of ids)
        await this.services.newCabinet
          .v3Call(`${this.source.path}/${id}`, 'DELETE')
          .catch((failure: unknown) => failures.push(failure));
      await this.pages.refresh();
      if (failures.length) throw failures[0];
    });
  }
}

function readEntry(json: JsonMap): ListEntry {
  return { ...readHead(json), objectCount: readJsonPath(['objects_count'], json, 'integer') ?? 0 };
}
